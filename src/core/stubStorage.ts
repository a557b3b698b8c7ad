import { vi } from 'vitest'

type Area = 'localStorage' | 'sessionStorage'

/** Replaces browser storage in tests without a browser. All given areas share the returned map. */
export function stubStorage(...areas: [Area, ...Area[]]): Map<string, string> {
  const stored = new Map<string, string>()
  for (const area of areas) {
    const methods = {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => stored.set(key, value),
      removeItem: (key: string) => stored.delete(key),
    }
    // Its keys can be listed like those of real storage.
    const ownKeys = () => [...stored.keys()]
    const getOwnPropertyDescriptor = () => ({ enumerable: true, configurable: true })
    vi.stubGlobal(area, new Proxy(methods, { ownKeys, getOwnPropertyDescriptor }))
  }
  return stored
}
