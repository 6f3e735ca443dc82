import type { Reporter, SerializedError, TestModule } from 'vitest/node'

/** Closes a run with one line, "N passed, N failed". What could not even start counts as failed. */
export default class TallyReporter implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], unhandled: readonly SerializedError[]) {
    let passed = 0
    let failed = unhandled.length
    for (const module of modules) {
      failed += module.errors().length
      for (const suite of module.children.allSuites()) failed += suite.errors().length
      for (const test of module.children.allTests('passed')) passed += test ? 1 : 0
      for (const test of module.children.allTests('failed')) failed += test ? 1 : 0
    }
    console.log(`${passed} passed, ${failed} failed`)
  }
}
