/*
 * Splits the tests into three projects: plain unit tests, component tests in a simulated DOM with
 * Electron replaced by a fake, and end-to-end tests on a prepared app. The last group has the
 * higher order, so it starts once the others are done.
 */
import { defineConfig } from 'vitest/config'

/**
 * Leaves out `test`, so the first two projects don't pick up the end-to-end files.
 */
const SOURCES = '{main,shared,renderer,shell,weekend,scripts}'

export default defineConfig({
  test: {
    reporters: ['default', './test/support/countReporter.ts'],
    silent: 'passed-only',
    projects: [
      {
        test: { name: 'unit', include: [`${SOURCES}/**/*.test.ts`], testTimeout: 30_000 },
      },
      {
        test: {
          name: 'pages',
          include: [`${SOURCES}/**/*.test.tsx`],
          environment: 'happy-dom',
          environmentOptions: {
            happyDOM: { settings: { handleDisabledFileLoadingAsSuccess: true } },
          },
          alias: { electron: `${import.meta.dirname}/test/support/fakeMainProcess.ts` },
          testTimeout: 30_000,
        },
      },
      {
        test: {
          name: 'e2e',
          include: ['test/e2e/**/*.test.ts'],
          globalSetup: './test/support/prepareApp.ts',
          // Each file runs a browser, a main process, an engine and a weekend.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
          testTimeout: 240_000,
          hookTimeout: 240_000,
          expect: { poll: { timeout: 60_000, interval: 100 } },
        },
      },
    ],
  },
})
