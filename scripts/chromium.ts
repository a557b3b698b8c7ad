import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome.exe',
]
const MAC_CHROME = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

const onPath = (names: string[]) =>
  names
    .flatMap((name) =>
      (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name)),
    )
    .find(isProgram)

/** The browser for the tests: the one installed here, else the one that Playwright installs. */
export function findChromium(): string {
  const candidates = [
    process.env.CHROMIUM_PATH ?? '',
    onPath(NAMES) ?? '',
    MAC_CHROME,
    chromium.executablePath(),
  ]
  const found = candidates.find((path) => path !== '' && isProgram(path))
  if (found) return found
  spawnSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit', shell: true })
  if (existsSync(chromium.executablePath())) return chromium.executablePath()
  throw new Error(
    'The browser tests need Chromium: install the package "chromium", or set CHROMIUM_PATH.',
  )
}

/** Chromium without a window, if installed: five times lighter, but it shows no notifications. */
export const findLightChromium = (): string => onPath(['chromium-headless-shell']) ?? findChromium()
