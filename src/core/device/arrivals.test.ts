/*
 * Checks where links and notifications lead after a start, a restart or a repeated report from the
 * phone. A fake `window` records the history steps that carry a path in `steps`, and `hide` holds
 * the listener that saves the open page. Storage is stubbed anew for each test, while the module's
 * own variables live on between them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { like } from '@/core/kept'
import { readInvite, readReferral } from '@/core/session/referral'
import { timedDraft } from '@/core/session/timedDraft'
import { stubStorage } from '@/core/stubStorage'
import { followArrival, goOnWhereItWas } from './arrivals'

const SITE = 'https://tarvo.test'
let steps: string[]
let hide: () => void

beforeEach(() => {
  stubStorage('localStorage', 'sessionStorage')
  steps = []
  // A write without a path changes the state but records no step, so the bare `replaceState` of a
  // return to the last page doesn't appear in `steps`.
  const write = (name: string) => (state: object, _: string, path?: string) => {
    history.state = state
    if (path) steps.push(`${name} ${path}`)
  }
  const history = { state: {}, pushState: write('push'), replaceState: write('replace') }
  vi.stubGlobal('document', { addEventListener: (_: string, hear: () => void) => (hide = hear) })
  vi.stubGlobal('PopStateEvent', Event)
  vi.stubGlobal('window', {
    history,
    location: { href: `${SITE}/`, origin: SITE, pathname: '/', search: '', hash: '' },
    addEventListener: () => undefined,
    dispatchEvent: () => true,
    scrollTo: () => undefined,
  })
})

test('from a notification that starts the application, Back leads to the page that was open last', () => {
  // Stands for the page that an earlier run saved. The session storage is empty, so the next call
  // counts as a new start and restores it.
  timedDraft('place', like({ path: '' }), 1000, 'local').write({ path: '/market' })
  goOnWhereItWas()
  followArrival('/raffles', '1')
  expect(steps).toEqual(['push /market', 'push /raffles'])
})

// The id decides, not the address: the second '1' is dropped although another notification came
// between, while '3' opens the same page again.
test('a notification opens its page once, even if the phone reports it again days later', () => {
  followArrival('/raffles', '1')
  followArrival('/market', '2')
  followArrival('/raffles', '1')
  followArrival('/raffles', '3')
  expect(steps).toEqual(['push /raffles', 'push /market', 'push /raffles'])
})

test('a restart opens the last page of the new account, not the link that had opened the application', () => {
  goOnWhereItWas()
  followArrival(`${SITE}/raffles`)
  // The other account's page loads.
  goOnWhereItWas()
  Object.assign(window.location, { href: `${SITE}/market` })
  // The stubbed document has no `visibilityState`, so the listener takes the page for hidden and
  // saves `/market`.
  hide()
  // The phone ends the application, and later reports again the link that had opened it.
  sessionStorage.removeItem('tq_started')
  // With the session mark gone this is a new start that returns to `/market`. The same link then
  // equals the stored one and is skipped.
  goOnWhereItWas()
  followArrival(`${SITE}/raffles`)
  expect(steps).toEqual(['push /raffles', 'push /market'])
})

test('a notification for the page that is open adds no step to the history, and a game goes on', () => {
  Object.assign(window.history, { state: { idx: 3, steps: 2 } })
  followArrival('/', '2')
  expect(steps).toEqual(['replace /'])
  expect(window.history.state).toMatchObject({ idx: 3, steps: 2 })
})

test('a link that opens the application names who invited its reader', () => {
  followArrival(`${SITE}/market?ref=rosa&ruvo=rosa-invita`)
  expect([readReferral(), readInvite()]).toEqual(['rosa', 'rosa-invita'])
  // Another site's address has no path here, so it adds no step.
  followArrival('https://elsewhere.test/market?ref=carlos')
  expect(steps).toEqual(['push /market?ref=rosa&ruvo=rosa-invita'])
})
