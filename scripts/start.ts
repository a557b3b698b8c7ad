import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { buildLocalSite } from './localBuild.ts'
import { PORT, sayPortIsTaken, sayWelcome } from './welcome.ts'

// Ends in an orderly way, which removes the built site.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit())

const backend = new Backend(families)
// Comes before the build, so that a port that is taken is reported at once.
await backend.listen(PORT).catch(sayPortIsTaken)
const site = buildLocalSite({ isCompressed: true })
// A page that is opened during the build waits for it.
backend.app.use(async (_req, _res, next) => {
  await site
  next()
})
serveSite(backend.app, await site)
sayWelcome()
