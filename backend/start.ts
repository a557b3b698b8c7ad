import { Backend } from './backend.ts'
import { serveSite } from './siteFiles.ts'
import { PORT, sayWelcome } from './welcome.ts'

const backend = new Backend()
serveSite(backend.app)
await backend.listen(PORT)
sayWelcome()
