import { queryOptions } from '@tanstack/react-query'
import { runningRelease } from './loadCode'

/** A page that was loaded within this time counts as current. */
const FRESH_MS = 3_600_000

/**
 * Whether the site has a newer release than this page, which a phone's tab may keep for months. The
 * settings of its build, such as the platform's account, may be as old.
 */
export const outdatedQuery = queryOptions({
  queryKey: ['release-outdated'],
  staleTime: FRESH_MS,
  queryFn: async ({ signal }) => {
    const running = runningRelease()
    if (!running || Date.now() - performance.timeOrigin < FRESH_MS) return false
    const page = await (await fetch('/', { cache: 'no-store', signal })).text()
    // A hotel's login page may answer in place of the site.
    const served = /<script type="module"[^>]* src="([^"]+)"/.exec(page)?.[1]
    return served !== undefined && !running.includes(served)
  },
})
