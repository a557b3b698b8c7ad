import { buildLocalSite } from '../scripts/localBuild.ts'

/** Runs once before the workers start, so that no test meets an old build. */
export default async function buildFirst(): Promise<void> {
  process.env.SITE_FOLDER = await buildLocalSite()
}
