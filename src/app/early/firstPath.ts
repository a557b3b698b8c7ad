import { readStored } from '@/core/storage'

/** The path of the first screen of this visit. With a session, "/" means the lobby. */
export function firstPath(): string {
  const { pathname } = window.location
  return pathname === '/' && readStored('token') ? '/lobby' : pathname
}
