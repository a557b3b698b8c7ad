import { readdirSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { availableParallelism, loadavg } from 'node:os'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { families } from '../../backend/families.ts'
import { Backend } from '../../backend/server/backend.ts'
import { serveSite } from '../../backend/server/siteFiles.ts'
import { findLightChromium } from '../chromium.ts'
import { buildLocalSite } from '../localBuild.ts'
import { storedSession } from '../storedSession.ts'
import { http2Front } from './http2Front.ts'
import { type Figure, type Measure, ms } from './measure.ts'
import { Phone } from './Phone.ts'

/**
 * Measures the built application on a cheap phone with mobile data, each time beside its aim. By
 * default these are first visits to the screens that most people open.
 * `npm run bench -- lobby till` takes the measures with one of these words in their name or file,
 * `-- all` takes every one, and `--controls` those of the shared controls. WATERFALL=1 lists the
 * requests of each visit.
 */
const { positionals, values: options } = parseArgs({
  allowPositionals: true,
  options: { controls: { type: 'boolean' } },
})
const words = positionals.length > 0 ? positionals : [options.controls ? 'all' : 'visiting']

async function chosenMeasures(): Promise<Measure[]> {
  const chosen: Measure[] = []
  const folder = options.controls ? 'controls' : 'measures'
  for (const file of readdirSync(new URL(folder, import.meta.url))) {
    const { measures }: { measures: Measure[] } = await import(`./${folder}/${file}`)
    const isNamed = ({ name }: Measure) =>
      words.some((word) => word === 'all' || `${file} ${name}`.includes(word))
    chosen.push(...measures.filter(isNamed))
  }
  if (chosen.length === 0) throw new Error(`No measure is named ${words.join(' or ')}`)
  return chosen
}

const LONGEST_MS = 180_000

const measures = await chosenMeasures()
const backend = new Backend(families)
// Only this build has the gallery of the shared controls; its files are divided differently.
const mode = options.controls ? 'gallery' : 'production'
serveSite(backend.app, await buildLocalSite({ isCompressed: true, mode }))
const { port } = (await backend.listen(0)).address() as AddressInfo
const front = await http2Front(port)
const origin = front?.origin ?? `http://localhost:${port}`
/** Each measure gets its own browser, so that a crash ends none of the later ones. */
const launchBrowser = () =>
  chromium.launch({
    // A browser with a window would draw its toolbar for each new phone, which takes time too.
    executablePath: findLightChromium(),
    // Playwright asks for the place of each call. Without this flag, the browser would parse the
    // whole application again to find it, for half a second on a cheap phone.
    args: [...(front?.browserArgs ?? []), '--js-flags=--no-enable-lazy-source-positions'],
  })

async function takeOnce({ as, isDesktop = false, prepare, take }: Measure) {
  backend.reset()
  prepare?.(backend.world)
  const localStorage = Object.entries(storedSession(as)).map(([name, value]) => ({ name, value }))
  const browser = await launchBrowser()
  const context = await browser.newContext({
    baseURL: origin,
    viewport: isDesktop ? { width: 1280, height: 800 } : { width: 390, height: 844 },
    hasTouch: !isDesktop,
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  // tsx wraps named functions in a helper, which the page needs too.
  await context.addInitScript('window.__name = (named) => named')
  // Some measures wait inside the page for something that may never come.
  const overdue = setTimeout(() => void browser.close(), LONGEST_MS)
  try {
    return await take(new Phone(context, isDesktop))
  } finally {
    clearTimeout(overdue)
    await browser.close()
  }
}

/** A measured time as a share of its aim. */
const shareOf = (figure: Figure) => figure.ms / (figure.aim ?? Infinity)

/** Measures a missed aim again, and takes the best times: other work here can only slow it down. */
async function bestOf(measure: Measure): Promise<Record<string, Figure>> {
  const first = await takeOnce(measure)
  if (Object.values(first).every((figure) => shareOf(figure) <= 1)) return first
  const second = await takeOnce(measure)
  for (const [label, figure] of Object.entries(first)) {
    if (figure.ms < second[label]!.ms) second[label] = figure
  }
  return second
}

const taken: [name: string, figure: Figure][] = []
for (const [index, measure] of measures.entries()) {
  console.log(`${index + 1} of ${measures.length}: ${measure.name}`)
  try {
    for (const [label, figure] of Object.entries(await bestOf(measure))) {
      taken.push([`${measure.name}: ${label}`, figure])
    }
  } catch (error) {
    // The other measures go on.
    console.error(error)
    taken.push([`${measure.name}: failed, as told above`, ms(Infinity, 0)])
    process.exitCode = 1
  }
}
await backend.close()

// The worst come last: there they are in sight.
taken.sort(([, a], [, b]) => shareOf(a) - shareOf(b))
const rows = taken.map(([name, figure]) => [
  name,
  { ms: Math.round(figure.ms), aim: figure.aim, verdict: shareOf(figure) > 1 ? '✗' : '✓' },
])
console.table(Object.fromEntries(rows))
if (!front) console.log('Without openssl this was HTTP/1.1, which takes longer than a real server.')
const load = loadavg()[0]!
if (load > availableParallelism()) {
  console.log(`This machine has much else to do (load ${Math.round(load)}): alone, it is faster.`)
}
