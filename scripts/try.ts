/*
 * Starts a local site and its back end, then turns lines of text into actions in real browsers,
 * one browser context per name. A line from the prompt or from `/try` goes through `answerTo` to
 * `obey`, which handles skipped time and failing calls itself and hands the rest to the `Person`
 * kept in `people`. The skipped time in `ahead` is shared: pages that open later start with it.
 * Order matters: `setInterval` is wrapped before the back end is built, and `origin` must exist
 * before `arrive` runs.
 */
import type { AddressInfo } from 'node:net'
import { createInterface } from 'node:readline'
import { type BrowserContextOptions, chromium, devices } from '@playwright/test'
import express from 'express'
import { families } from '../backend/families.ts'
import { Backend, type ReceivedCall } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { findLightChromium } from './chromium.ts'
import { buildLocalSite } from './localBuild.ts'
import { storedSession } from './storedSession.ts'
import { placeOptions, PLACES } from './try/apps.ts'
import { Person } from './try/Person.ts'
import { moveTimeOn } from './try/time.ts'
import { sayPortIsTaken } from './welcome.ts'

const HELP = `WHO phone|sideways|tablet|desktop [white-sky] [Europe/Madrid]   a browser of their own, signed in, abroad if
                                       it names a clock; "nueva": without an account,
                                       "maria2": a second device; "maria,luis" and "everybody": at once
WHO telegram|android|instagram         the site inside Telegram, the Android application or the small browser
                                       in which Instagram opens a link ("close" and "tab /…": opened again).
                                       Much fails there without a word: the answer then says "nothing happens"
WHO open /store/la-espiga | tab /wallet | tab 1 (back to the first) | close | back
WHO tap "Aceptar" [#2] [twice 600]     #2: the second of that name; twice: again 600 ms later, same spot
WHO type ["Monto" [#2]] 1.250,00       key by key, in place of what the field holds; in a list, its choice
WHO press Enter | scan 7591234567890 | file photo.png (once a tap asked for one) | says no (to questions)
WHO see ["Pedido completado"] | see new   a picture and the page's words; waits for a text; only new lines
WHO at 10.4806,-66.9036                where their device finds itself; until then it may not tell
WHO slow | offline | online | drops-the-page   slow: four times, on a line of 2 s; a dropped page loads anew
WHO opened-by https://…/store/la-espiga   a link from outside leads into the Android application;
                                       started-by: into the one that the phone had ended;
                                       /messages in place of a link: a pressed notification
WHO away | returns                     the phone shows another application meanwhile
everybody later 3 days                 also: minutes, hours, weeks
everybody fails "POST /api/orders" [500 | lost | never]   the next such call; lost: done, but unanswered
end`

/**
 * Milliseconds by singular name; `later` strips a final "s" before it looks here.
 */
const UNITS = { minute: 60_000, hour: 3_600_000, day: 86_400_000, week: 604_800_000 }

/**
 * With a scale factor of 1, a picture of the screen measures 390 by 844 pixels.
 */
const phone = {
  ...devices['Pixel 7'],
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 1,
}
/** The device that each word opens. */
const DEVICES: Record<string, BrowserContextOptions> = {
  phone,
  /** A phone that is held sideways, with a browser's bars. */
  sideways: { ...phone, viewport: { width: 740, height: 330 } },
  telegram: { ...phone, ...placeOptions('telegram') },
  android: { ...phone, ...placeOptions('android') },
  instagram: { ...phone, ...placeOptions('instagram') },
  tablet: {
    ...devices['Galaxy Tab S4'],
    viewport: { width: 820, height: 1180 },
    deviceScaleFactor: 1,
  },
  desktop: { ...devices['Desktop Chrome'], viewport: { width: 1280, height: 844 } },
}

/**
 * Tries a feature with several people's browsers, on a site of its own. Lines come from a prompt, a
 * file or a pipe, or are sent to `/try` from another shell. `npm run try -- 4001` keeps that port
 * until a line says "end".
 */
const port = Number(process.argv[2] ?? 0)
// Without a listener, a signal would end Node without running its "exit" handlers.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit())

// The back end's regular tasks also have to run in the time that is skipped.
const duties: (() => void)[] = []
const { setInterval } = globalThis
// Notes each interval that starts while the back end is constructed, and still starts it for real.
// Imports have run by now, so an interval begun while a module loads isn't among the duties.
globalThis.setInterval = ((run: () => void, ms: number) => {
  duties.push(run)
  return setInterval(run, ms)
}) as typeof setInterval
const backend = new Backend(families)
// Put back at once, so that intervals begun afterwards don't become duties.
globalThis.setInterval = setInterval
backend.keepsCalls = true

const site = process.env.SITE_FOLDER ?? (await buildLocalSite())
const browser = await chromium.launch({ executablePath: findLightChromium() })
const people = new Map<string, Person>()
/**
 * Milliseconds skipped in total since the start, not by the latest line.
 */
let ahead = 0

async function later(count: number, unit: string): Promise<string> {
  // "3 days" becomes 3 × 86,400,000 = 259,200,000. An unknown unit gives NaN, which the test below
  // refuses together with zero and negative counts, because NaN > 0 is false.
  const ms = count * (UNITS[unit.replace(/s$/, '') as keyof typeof UNITS] ?? NaN)
  if (!(ms > 0))
    return `For instance "everybody later 3 days"; there are ${Object.keys(UNITS).join(', ')}.`
  const end = ahead + ms
  const everybody = [...people.values()]
  // The pages' clocks move first: a page that is behind the back end would take new messages for old ones.
  await Promise.all(everybody.map((person) => person.moveTimeOn(end)))
  // Goes minute by minute, so 3 days run each duty 4,320 times, whatever its own interval is. The
  // last step is cut to end exactly at `end`: 90 seconds go to 60,000 and then 90,000.
  while (ahead < end) {
    ahead = Math.min(end, ahead + UNITS.minute)
    moveTimeOn(ahead)
    for (const duty of duties) duty()
  }
  // Makes the games' clock set its next alarm again.
  backend.world.clock.after('later', 0, () => undefined)
  // Comes last, so that whatever the pages do on waking meets a back end that has already reached
  // the new time.
  await Promise.all(everybody.map((person) => person.wakeUp()))
  return `It is ${new Date().toLocaleString('es-VE', { timeZone: 'America/Caracas' })}.`
}

/**
 * `how` is "lost", "never" or a status: "500" matches no fault and becomes `{ status: 500 }`.
 */
function fail(call = 'POST', how = '500'): string {
  const faults = { lost: { losesAnswer: true }, never: { neverArrives: true } }
  backend.failNext({ call, ...(faults[how as 'lost'] ?? { status: Number(how) }) })
  return `The next "${call}…" fails, whoever makes it.`
}

/**
 * Empties the list for one browser: its GET calls are dropped unreported, and the others' calls
 * stay for their own next answer.
 */
function takeWrites(agent: string): string[] {
  const isTheirs = ({ headers }: ReceivedCall) => headers['user-agent'] === agent
  const { received } = backend
  const theirs = received.filter((call) => isTheirs(call) && call.method !== 'GET')
  // Changes the back end's own array in place. The filter runs before the splice removes anything,
  // so it still sees the whole list.
  received.splice(0, Infinity, ...received.filter((call) => !isTheirs(call)))
  return theirs.map(
    ({ method, path, body }) =>
      `received: ${method} ${path} ${JSON.stringify(body ?? '').slice(0, 500)}`,
  )
}

/**
 * A word with a slash is the time zone and the first one without is the theme, so their order is
 * free. A name that is already in use gets a new browser with fresh storage.
 */
async function arrive(name: string, device: string, words: string[]): Promise<string> {
  const timezoneId = words.find((word) => word.includes('/')) ?? 'America/Caracas'
  const theme = words.find((word) => !word.includes('/')) ?? 'blue-cristal'
  await people.get(name)?.leave()
  // "maria2" becomes "maria": the same account on a second device. A name outside `PEOPLE` gets no
  // stored session.
  const known = name.replace(/\d+$/, '') as PersonName
  const stored = { app_theme: theme, ...storedSession(known in PEOPLE ? known : undefined) }
  const localStorage = Object.entries(stored).map(([key, value]) => ({ name: key, value }))
  // The name at the end tells the calls of "maria" and "maria2" apart in `takeWrites`.
  const userAgent = `${DEVICES[device]!.userAgent} ${name}`
  const context = await browser.newContext({
    ...DEVICES[device],
    userAgent,
    baseURL: origin,
    locale: 'es-VE',
    timezoneId,
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  const setting = {
    name,
    ahead,
    takeWrites: () => takeWrites(userAgent),
    // Goes by account, unlike `takeWrites`: "maria" and "maria2" pass the same id.
    dropConnections: () => backend.dropConnections(PEOPLE[known]?.id),
    place: PLACES.find((place) => place === device),
    telegramId: Number(
      backend.world.users.find((user) => user.username === known)?.tg_id ?? 799_000,
    ),
  }
  people.set(name, await Person.at(context, setting))
  return known in PEOPLE
    ? `${PEOPLE[known].name}, ${PEOPLE[known].is}`
    : 'somebody without an account'
}

/** Does what a line says, and returns the answer for its sender. */
async function obey(line: string): Promise<string> {
  // `maria type "Monto total" 50` gives four words, the third being Monto total without its
  // quotes.
  const words = [...line.matchAll(/"([^"]*)"|\S+/g)].map(([word, quoted]) => quoted ?? word)
  const [who = '', verb = '', ...rest] = words
  if (who === '' || who.startsWith('#')) return ''
  // The delay lets "Ended." reach its sender first.
  if (who === 'end') setTimeout(() => process.exit(), 100)
  if (who === 'end' || verb === '') return who === 'end' ? 'Ended.' : HELP
  if (verb === 'later') return later(Number(rest[0]), rest[1] ?? '')
  if (verb === 'fails') return fail(...rest)
  // `later` and `fails` have returned by now, so they affect everyone whatever name precedes them.
  const names = who === 'everybody' ? [...people.keys()] : who.split(',')
  // All names start at once, and the answers keep the order of the names. If one fails, the whole
  // line answers with that error alone.
  const answers = names.map(async (name) => {
    const answer =
      verb in DEVICES
        ? await arrive(name, verb, rest)
        : ((await people.get(name)?.obey(verb, rest)) ?? `"${name} phone" comes first.\n${HELP}`)
    return names.length > 1 ? `${name}: ${answer}` : answer
  })
  return (await Promise.all(answers)).join('\n')
}

/**
 * Turns a failure into an answer, so that one bad line doesn't stop those after it. Playwright's
 * messages go on with a long log, hence the first line only.
 */
const answerTo = (line: string) =>
  obey(line).catch((error: Error) => `Didn't work: ${error.message.split('\n')[0]}`)

// Reads a body of any content type as text, since `curl -d` labels it as a form.
backend.app.post('/try', express.text({ type: () => true }), async (req, res) => {
  // Refuses other sites: one that is open in the developer's browser could send lines as well.
  if (req.headers.origin) return void res.sendStatus(403)
  // One line ends before the next begins, and each answer is sent as soon as it is there.
  for (const line of String(req.body).split('\n')) {
    const answer = await answerTo(line)
    if (answer) res.write(`${answer}\n`)
  }
  res.end()
})
serveSite(backend.app, site)
const server = await backend.listen(port).catch(sayPortIsTaken)
/**
 * Asks the server for its port, because port 0 lets the system choose one.
 */
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
console.log(`${origin} is ready. From another shell: curl -d 'maria phone' ${origin}/try\n${HELP}`)

/**
 * Nothing may be awaited between this and the loop, or lines that are piped in could be lost.
 */
const prompt = createInterface({ input: process.stdin, output: process.stdout, prompt: '> ' })
if (process.stdin.isTTY) prompt.prompt()
for await (const line of prompt) {
  const answer = await answerTo(line)
  if (answer) console.log(answer)
  if (process.stdin.isTTY) prompt.prompt()
}
// Reached when the input ends. With a port of its own choosing the process stops here; with a
// given one it keeps serving `/try`.
if (!port) process.exit()
