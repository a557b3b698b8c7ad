import { matchRoutes } from 'react-router'
import { paths } from '@/core/links/paths'
import { isPublicPath } from '@/core/session/publicPaths'
import { readStored } from '@/core/storage'
import {
  frame,
  framedRoutes,
  loadLinkedDialog,
  near,
  openRoutes,
  type ScreenRoute,
} from '../routeTable'
import { firstPath } from './firstPath'

const routeAt = (pathname: string) =>
  matchRoutes<ScreenRoute>(near(pathname, [...openRoutes, ...framedRoutes]), pathname)?.[0]

function findFirstScreen() {
  const match = routeAt(firstPath())
  const isOpen = !match || openRoutes.includes(match.route) || isPublicPath(match.pathname)
  return isOpen || readStored('token') ? match : routeAt(paths.login())
}

/** What this visit shows first, if anything. */
export const firstScreen = findFirstScreen()

/**
 * Asks for its code. `main.tsx` imports this file before all others, so that the code is on its way
 * while the application itself begins to run. Asked for any earlier, the two would share the line;
 * `firstReads.ts` says where that gains time.
 */
function askForCode({ route, params }: NonNullable<typeof firstScreen>): Promise<unknown> {
  const search = new URLSearchParams(window.location.search)
  const loads = [route.screen, route.part]
  if (framedRoutes.includes(route)) loads.push(frame, loadLinkedDialog)
  return Promise.all(
    loads.map(async (load) => {
      // What is missing shows when the screen itself asks for it.
      await load?.(params, search).catch(() => undefined)
    }),
  )
}
export const firstCode = firstScreen && askForCode(firstScreen)
