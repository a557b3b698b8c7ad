import { readdir } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import express, { type Router } from 'express'
import type { MusicTrack } from '@/shell/records'

const folder = fileURLToPath(new URL('../music', import.meta.url))

/** Reads title and artist from a file's name, as in "Estudio Tarvo - Brisa del muelle.mp3". */
function readTrack(file: string): MusicTrack {
  const [title, artist] = file
    .replace(/\.mp3$/i, '')
    .split(' - ')
    .toReversed()
  return { id: file, title, artist, url: `/api/music/files/${encodeURIComponent(file)}` }
}

/** The platform's playlist: all files in `backend/music`. */
export function serveMusic(router: Router): void {
  router.get('/music/playlist', async (_req, res) => {
    const files = await readdir(folder)
    res.json({ items: files.filter((file) => /\.mp3$/i.test(file)).map(readTrack) })
  })
  router.use('/music/files', express.static(folder))
}
