import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, loadEnv } from 'vite'
import { LOCAL_SETTINGS } from '../backend/server/localSettings.ts'
import { compressFiles } from './compressFiles.ts'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Sets the local site's settings for the builds of this process, except those set by hand. */
export function applyLocalSettings(mode: 'development' | 'production'): void {
  const byHand = loadEnv(mode, root)
  for (const [name, value] of Object.entries(LOCAL_SETTINGS)) {
    if (!(`VITE_${name}` in byHand)) process.env[`VITE_${name}`] = value
  }
}

/**
 * Builds the local site into a folder that ends with this process: nobody can publish it by
 * mistake, and no other run replaces it. Compressing takes longer than building, so it is optional.
 */
export async function buildLocalSite({
  isCompressed = false,
  mode = 'production',
} = {}): Promise<string> {
  const outDir = mkdtempSync(join(tmpdir(), 'tarvoqor-'))
  process.once('exit', () => rmSync(outDir, { recursive: true, force: true }))
  applyLocalSettings('production')
  await build({ root, mode, logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  if (isCompressed) await compressFiles(outDir)
  return outDir
}
