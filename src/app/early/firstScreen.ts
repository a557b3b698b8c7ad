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

/** The route of the first screen of this visit, if there is one. */
export const firstScreen = findFirstScreen()

/**
 * Loads the first screen's code. `main.tsx` imports this file first, so that it loads while the
 * application starts. Any earlier, each would slow the other down, except where `firstReads.ts`
 * says so.
 */
function askForCode({ route, params }: NonNullable<typeof firstScreen>): Promise<unknown> {
  const search = new URLSearchParams(window.location.search)
  const loads = [route.screen, route.part]
  if (framedRoutes.includes(route)) loads.push(frame, loadLinkedDialog)
  return Promise.all(
    loads.map(async (load) => {
      // Missing code is reported when the screen itself asks for it.
      await load?.(params, search).catch(() => undefined)
    }),
  )
}
export const firstCode = firstScreen && askForCode(firstScreen)
