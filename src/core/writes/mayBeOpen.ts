import { storedKeys } from '@/core/storage'

/** Where the browser keeps what was sent and must not happen twice. */
export const ATTEMPTS = 'tq_attempt_v1:'

/** Whether the outcome of a write named `<start>…` may be unknown: asked before the code loads that looks it up. */
export const mayBeOpen = (start: string): boolean => storedKeys(ATTEMPTS + start).length > 0
