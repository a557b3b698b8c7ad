import type { Page } from '@playwright/test'

const SCANNERS_PACE = 0.008

/** Types a code as a scanner does. Each key has its own time, however busy this machine is. */
export async function scanCode(page: Page, code: string): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  let timestamp = Date.now() / 1000
  for (const key of [...code.split(''), 'Enter']) {
    const text = key === 'Enter' ? '\r' : key
    const windowsVirtualKeyCode = text.toUpperCase().charCodeAt(0)
    const event = { key, windowsVirtualKeyCode, timestamp }
    await devtools.send('Input.dispatchKeyEvent', { ...event, type: 'keyDown', text })
    await devtools.send('Input.dispatchKeyEvent', { ...event, type: 'keyUp' })
    timestamp += SCANNERS_PACE
  }
  await devtools.detach()
}
