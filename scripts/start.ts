import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { buildLocalSite } from './localBuild.ts'
import { PORT, sayPortIsTaken, sayWelcome } from './welcome.ts'

// An orderly end removes the built site.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit())

const backend = new Backend(families)
// Before the build, so that nobody waits for it in vain.
await backend.listen(PORT).catch(sayPortIsTaken)
const site = buildLocalSite({ isCompressed: true })
// A page that is opened meanwhile comes as soon as it can.
backend.app.use(async (_req, _res, next) => {
  await site
  next()
})
serveSite(backend.app, await site)
sayWelcome()
