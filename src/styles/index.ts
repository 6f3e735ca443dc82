export * from './core-styles'
export * from './fonts-of'
export * from './resolve-style'
export * from './scheme'
