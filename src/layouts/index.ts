export * from './core-layouts'
