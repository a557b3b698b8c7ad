/*
 * Keeps the chosen theme in storage and sets it as data-theme on the root element, where style
 * sheets can select on it.
 */
import { readStored, writeStored } from '@/core/storage'

const KEY = 'app_theme'

export const readTheme = (): string => readStored(KEY) || 'blue-cristal'

export function applyTheme(theme = readTheme()): void {
  document.documentElement.dataset.theme = theme
}

export function chooseTheme(theme: string): void {
  applyTheme(theme)
  writeStored(KEY, theme)
}
