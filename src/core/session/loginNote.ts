import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'

const KEY = 'tq_login_note'

/** What this tab's login knows about a session that has ended. It outlasts a reload. */
export interface LoginNote {
  username?: string
  /** The address on which the session ended. */
  returnTo?: string
  /** The session ended because its account was deleted. */
  isDeleted?: boolean
}

export const readLoginNote = () => readKept(KEY, like<LoginNote>({}), 'session')

export function writeLoginNote(note: LoginNote | null): void {
  writeStored(KEY, note, 'session')
}
