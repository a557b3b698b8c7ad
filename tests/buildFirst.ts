import { buildLocalSite } from '../scripts/localBuild.ts'

/** Builds the site once before the workers start, so that no test meets an old build. */
export default async function buildFirst(): Promise<void> {
  // The second build also has the page of all controls, `/controles`.
  const [site, gallery] = await Promise.all([buildLocalSite(), buildLocalSite({ mode: 'gallery' })])
  process.env.SITE_FOLDER = site
  process.env.GALLERY_FOLDER = gallery
}
