import type { Page } from '@playwright/test'

export const ALTAMIRA = { latitude: 10.4965, longitude: -66.8489 }

/** Lets the test decide when the device gives its position, or says that it has none. */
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
  // For this page and all later ones.
  await page.addInitScript(hold, ALTAMIRA)
  await page.evaluate(hold, ALTAMIRA)
  return (name: 'found' | 'lost') => page.evaluate((type) => dispatchEvent(new Event(type)), name)
}
