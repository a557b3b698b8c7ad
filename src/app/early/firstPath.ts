import { readStored } from '@/core/storage'

/** The path of the screen that this visit shows first: with a session, "/" means the lobby. */
export function firstPath(): string {
  const { pathname } = window.location
  return pathname === '/' && readStored('token') ? '/lobby' : pathname
}
