// `npm run bench [name...]`: runs test/bench/*.bench.ts one after another, so that none disturbs the next.

import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Benchmark, Comparison } from '../test/support/benchmark.ts'
import { buildApp } from './build.ts'
import { projectRoot, testBuildDir } from './paths.ts'

const SUFFIX = '.bench.ts'
const directory = join(projectRoot, 'test/bench')

const available = (await readdir(directory))
  .filter((file) => file.endsWith(SUFFIX))
  .map((file) => file.slice(0, -SUFFIX.length))
const asked = process.argv.slice(2)
/**
 * Names are checked before the build, so a misspelt one fails within moments and runs nothing.
 */
const unknown = asked.filter((name) => !available.includes(name))
if (unknown.length > 0) {
  console.error(`No benchmark is named ${unknown.join(', ')}. There are: ${available.join(', ')}.`)
  process.exit(1)
}

// One build serves all the benchmarks of this run.
await buildApp(testBuildDir)
for (const name of asked.length > 0 ? asked : available) {
  console.log(`\n${name}`)
  // `import` needs a file URL here, since an absolute Windows path would be read as a URL with the
  // drive letter as its scheme.
  const { measure }: { measure: Benchmark } = await import(
    pathToFileURL(join(directory, name + SUFFIX)).href
  )
  for (const comparison of await measure()) console.log(describe(comparison))
}

function describe(comparison: Comparison): string {
  const { subject, measured, against, baseline, unit, aimBelow, mayEqualAim } = comparison
  // Equal values count as 1, which also covers two zeros, whose quotient would be NaN.
  const ratio = measured === baseline ? 1 : measured / baseline
  // Judged before rounding: 0.996 with an aim below 1 is met, though it prints as 1.00.
  const isMet = mayEqualAim ? ratio <= aimBelow : ratio < aimBelow
  // Three significant digits, turned back into a number to avoid exponents: 1234.5 prints as 1230,
  // not 1.23e+3.
  const amount = (value: number) => `${Number(value.toPrecision(3))} ${unit}`
  return [
    `  ${subject}: ${amount(measured)}`,
    `  ${against}: ${amount(baseline)}`,
    `  ratio ${ratio.toFixed(2)}, aim ${mayEqualAim ? 'at most' : 'below'} ${aimBelow}: ${isMet ? 'met' : 'MISSED'}`,
  ].join('\n')
}
