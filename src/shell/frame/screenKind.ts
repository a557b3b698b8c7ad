/*
 * Turns a URL path into four layout flags, using the store section it falls in and patterns on the
 * path itself.
 */
import { storeSection } from '@/core/links/paths'

/** What the screen at a path needs from the frame. */
export function screenKindOf(pathname: string) {
  // A path without a section gives '', which equals none of the names below.
  const section = storeSection(pathname)?.section ?? ''
  return {
    isDashboard: section === 'dashboard',
    isFullWidth:
      ['dashboard', 'pos', 'kitchen'].includes(section) || /^\/admin(\/|$)/i.test(pathname),
    isGameRoom: /^\/((tictactoe|caida|roulette)\/room|poker\/table)\//.test(pathname),
    hasChat: section !== 'pos' && !/^\/(moba\/play|story\/mission)/.test(pathname),
  }
}

export type ScreenKind = ReturnType<typeof screenKindOf>
