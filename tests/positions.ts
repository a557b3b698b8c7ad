import type { Page } from '@playwright/test'

export const ALTAMIRA = { latitude: 10.4965, longitude: -66.8489 }

/** A device that tells its position, or that it has none, when the test says so. */
export async function holdPosition(page: Page) {
  const hold = (coords: typeof ALTAMIRA) => {
    navigator.geolocation.getCurrentPosition = (found, fail) => {
      const answer = new AbortController()
      const on = (name: string, call: () => void) =>
        window.addEventListener(name, () => (answer.abort(), call()), { signal: answer.signal })
      on('found', () => found({ coords } as never))
      on('lost', () => fail?.({ code: 2 } as never))
    }
  }
  // On this page and on all that come.
  await page.addInitScript(hold, ALTAMIRA)
  await page.evaluate(hold, ALTAMIRA)
  return (name: 'found' | 'lost') => page.evaluate((type) => dispatchEvent(new Event(type)), name)
}
