/*
 * Builds the compressed site, serves it from the back end's own app, and prints the welcome once
 * `listen` has resolved.
 */
import { buildLocalSite } from '../scripts/localBuild.ts'
import { Backend } from './backend.ts'
import { serveSite } from './siteFiles.ts'
import { PORT, sayWelcome } from './welcome.ts'

// An orderly end removes the built site.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit())

const backend = new Backend()
serveSite(backend.app, await buildLocalSite({ isCompressed: true }))
await backend.listen(PORT)
sayWelcome()
