import { readFileSync } from 'node:fs'
import { SourceMap } from 'node:module'

// Says where in the source an error was thrown: `npm run where -- PosScreen-c5820f31.js:1:23456`.
for (const place of process.argv.slice(2)) {
  const [file, line, column] = place.split(':')
  const map = new SourceMap(JSON.parse(readFileSync(`maps/${file}.map`, 'utf8')))
  const origin = map.findOrigin(Number(line), Number(column))
  console.log(
    'fileName' in origin ? `${origin.fileName}:${origin.lineNumber}` : `${place}: unknown`,
  )
}
