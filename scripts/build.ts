import { build } from 'vite'
import { compressFiles } from './compressFiles.ts'

// The site for a real server, in `dist`.
await build()
await compressFiles('dist')
