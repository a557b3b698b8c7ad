import { vi } from 'vitest'

type Area = 'localStorage' | 'sessionStorage'

/** For tests without a browser: gives what these areas hold, which is the same for all of them. */
export function stubStorage(...areas: [Area, ...Area[]]): Map<string, string> {
  const stored = new Map<string, string>()
  for (const area of areas) {
    const methods = {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => stored.set(key, value),
      removeItem: (key: string) => stored.delete(key),
    }
    // Its keys are listed as a browser's are.
    const ownKeys = () => [...stored.keys()]
    const getOwnPropertyDescriptor = () => ({ enumerable: true, configurable: true })
    vi.stubGlobal(area, new Proxy(methods, { ownKeys, getOwnPropertyDescriptor }))
  }
  return stored
}
