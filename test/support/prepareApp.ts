/*
 * Calls for Chromium first, then builds the application into the test build folder.
 */
import { buildApp } from '../../scripts/build.ts'
import { ensureChromium } from '../../scripts/chromium.ts'
import { testBuildDir } from '../../scripts/paths.ts'

export async function setup(): Promise<void> {
  ensureChromium()
  await buildApp(testBuildDir)
}
