import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'

const KEY = 'tq_login_note'

/** What this tab's login page knows about a session that ended; it outlives the page load. */
export interface LoginNote {
  username?: string
  /** Where the person was. */
  returnTo?: string
  /** It didn't expire: its account was deleted. */
  isDeleted?: boolean
}

export const readLoginNote = () => readKept(KEY, like<LoginNote>({}), 'session')

export function writeLoginNote(note: LoginNote | null): void {
  writeStored(KEY, note, 'session')
}
