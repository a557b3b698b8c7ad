import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { buildLocalSite } from './localBuild.ts'
import { PORT, sayWelcome } from './welcome.ts'

// An orderly end removes the built site.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit())

const backend = new Backend(families)
serveSite(backend.app, await buildLocalSite({ isCompressed: true }))
await backend.listen(PORT)
sayWelcome()
