import { pause } from '@/core/pause'

/** The longest wait for one call: on a dead connection it ends after minutes, or never. */
const LONGEST_TURN_MS = 5000
let last: Promise<unknown> = Promise.resolve()

/**
 * Sends a call after the answer to the one before. A leave that overtakes a join does the opposite
 * of what the player wants.
 */
export function inTurn<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const answer = last.then(send)
  const patience = last.then(() => pause(LONGEST_TURN_MS))
  last = Promise.race([answer.catch(() => null), patience])
  return answer
}

/** Resolves when all these calls are answered, or have taken too long. */
export const turnsTaken = (): Promise<unknown> => last
