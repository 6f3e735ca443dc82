export * from './environment'
export * from './find-cut'
