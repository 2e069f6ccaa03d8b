import { buildApp } from '../../scripts/build.ts'
import { testBuildDir } from '../../scripts/paths.ts'

export async function setup(): Promise<void> {
  await buildApp(testBuildDir)
}
