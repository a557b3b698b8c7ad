import { readdirSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { loadavg } from 'node:os'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { families } from '../../backend/families.ts'
import { Backend } from '../../backend/server/backend.ts'
import { serveSite } from '../../backend/server/siteFiles.ts'
import { findLightChromium } from '../chromium.ts'
import { buildLocalSite } from '../localBuild.ts'
import { storedSession } from '../storedSession.ts'
import { http2Front } from './http2Front.ts'
import type { Figure, Measure } from './measure.ts'
import { Phone } from './Phone.ts'

/**
 * Measures the built application as a cheap phone on mobile data meets it, each figure beside its
 * aim. `npm run bench -- lobby storefront --times 3` takes only the measures whose name or file
 * holds one of the words; with WATERFALL=1 every visit lists its requests. `--controls` takes those
 * of the shared controls instead.
 */
const { positionals: words, values: options } = parseArgs({
  allowPositionals: true,
  options: { times: { type: 'string', default: '5' }, controls: { type: 'boolean' } },
})

async function chosenMeasures(): Promise<Measure[]> {
  const chosen: Measure[] = []
  const folder = options.controls ? 'controls' : 'measures'
  for (const file of readdirSync(new URL(folder, import.meta.url))) {
    const { measures }: { measures: Measure[] } = await import(`./${folder}/${file}`)
    const isNamed = ({ name }: Measure) => words.some((word) => `${file} ${name}`.includes(word))
    chosen.push(...(words.length > 0 ? measures.filter(isNamed) : measures))
  }
  if (chosen.length === 0) throw new Error(`No measure is named ${words.join(' or ')}`)
  return chosen
}

const LONGEST_MS = 180_000
const missed: string[] = []

function say(measure: string, label: string, figures: Figure[]): void {
  const values = figures.map(({ value }) => Math.round(value)).toSorted((a, b) => a - b)
  const median = values[Math.floor(values.length / 2)]!
  const { unit, aim } = figures[0]!
  const isMissed = aim !== undefined && median > aim
  const verdict = aim ? `${isMissed ? '✗' : '✓'} aim ${aim}` : ''
  const range = `${values[0]} to ${values.at(-1)}`
  console.log(
    `  ${label.padEnd(28)}${`${median} ${unit}`.padStart(8)}   ${verdict.padEnd(13)}${range}`,
  )
  if (isMissed) missed.push(`${measure}, ${label}: ${median} ${unit}, ${median - aim} over its aim`)
}

const measures = await chosenMeasures()
const backend = new Backend(families)
// Shared controls are measured in a build that has their gallery; its chunks are not the real ones.
const mode = options.controls ? 'gallery' : 'production'
serveSite(backend.app, await buildLocalSite({ isCompressed: true, mode }))
const { port } = (await backend.listen(0)).address() as AddressInfo
const front = await http2Front(port)
const origin = front?.origin ?? `http://localhost:${port}`
// The whole browser draws its own toolbar for each new phone, on the processor that is measured.
const browser = await chromium.launch({
  executablePath: findLightChromium(),
  // Only a watched page must know where each call comes from. Left to find that out late, it would
  // parse the whole application a second time, which takes a cheap phone half a second.
  args: [...(front?.browserArgs ?? []), '--js-flags=--no-enable-lazy-source-positions'],
})

async function takeOnce({ as, isDesktop = false, prepare, take }: Measure) {
  backend.reset()
  prepare?.(backend.world)
  const localStorage = Object.entries(storedSession(as)).map(([name, value]) => ({ name, value }))
  const context = await browser.newContext({
    baseURL: origin,
    viewport: isDesktop ? { width: 1280, height: 800 } : { width: 390, height: 844 },
    hasTouch: !isDesktop,
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  // tsx wraps named functions in a helper of its own, also those that are sent to the page.
  await context.addInitScript('window.__name = (named) => named')
  // Some measures watch the page from inside for what may never come.
  const overdue = setTimeout(() => void context.close(), LONGEST_MS)
  try {
    return await take(new Phone(context, isDesktop))
  } finally {
    clearTimeout(overdue)
    await context.close()
  }
}

console.log(`Medians of ${options.times}, over ${front ? 'HTTP/2' : 'HTTP/1.1 (no openssl here)'}`)
for (const measure of measures) {
  const { name } = measure
  const rounds: Record<string, Figure>[] = []
  try {
    while (rounds.length < Number(options.times)) rounds.push(await takeOnce(measure))
  } catch (error) {
    // The others are worth their time all the same.
    console.error(`\n${name}`, error)
    missed.push(`${name}: failed`)
    process.exitCode = 1
    continue
  }
  console.log(`\n${name} (this machine's load: ${loadavg()[0]!.toFixed(1)})`)
  for (const label of Object.keys(rounds[0]!)) {
    const figures = rounds.map((round) => round[label]!)
    say(name, label, figures)
  }
}
console.log(missed.length > 0 ? `\nMissed:\n  ${missed.join('\n  ')}` : '\nEvery aim is met.')
await browser.close()
await backend.close()
