/** An address read by the browser, else null. `URL.canParse` is missing on many older phones. */
export function parseUrl(text: string, base?: string): URL | null {
  try {
    return new URL(text, base)
  } catch {
    return null
  }
}
