import { mkdir, readdir, rename, rm } from 'node:fs/promises'
import { basename } from 'node:path'
import { build } from 'vite'
import { compressFiles } from './compressFiles.ts'

// Builds the site for a real server into `dist`, with its source maps apart in `maps`.
await build({ build: { sourcemap: 'hidden' } })
await rm('maps', { recursive: true, force: true })
await mkdir('maps')
for (const name of await readdir('dist', { recursive: true })) {
  if (name.endsWith('.map')) await rename(`dist/${name}`, `maps/${basename(name)}`)
}
await compressFiles('dist')
