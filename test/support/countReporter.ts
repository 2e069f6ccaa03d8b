/*
 * Adds up a run's results once it has ended.
 */
import type { Reporter, TestModule } from 'vitest/node'

/** Ends a run with the one line that CI reads. */
export default class CountReporter implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], unhandledErrors: readonly unknown[]): void {
    const count = (state: 'passed' | 'failed') =>
      modules.flatMap((module) => [...module.children.allTests(state)]).length
    // A file with errors outside its tests counts once, however many it has: 2 failed tests and 1
    // such file make 3.
    const brokenFiles = modules.filter((module) => module.errors().length > 0).length
    const failed = count('failed') + brokenFiles + unhandledErrors.length
    console.log(`${count('passed')} passed, ${failed} failed`)
  }
}
