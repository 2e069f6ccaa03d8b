import { resolve } from 'node:path'

export const projectRoot = resolve(import.meta.dirname, '..')

/** The build that `npm start` runs. */
export const appBuildDir = resolve(projectRoot, 'build/app')

/** The build that `npm run dev` runs, whose documents point at a development server. */
export const devBuildDir = resolve(projectRoot, 'build/dev')

/** Tests and benchmarks have a build of their own, so they never pull files from under an open window. */
export const testBuildDir = resolve(projectRoot, 'build/test')

/** Made by runs and kept between them; never committed. */
export const localDir = resolve(projectRoot, '.local')
