import { pause } from '@/core/pause'

/** A call on a dead line ends after minutes, if ever. */
const LONGEST_TURN_MS = 5000
let last: Promise<unknown> = Promise.resolve()

/** A leave that overtook a join, or came late, would say the opposite of the player's last word. */
export function inTurn<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const answer = last.then(send)
  const patience = last.then(() => pause(LONGEST_TURN_MS))
  last = Promise.race([answer.catch(() => null), patience])
  return answer
}

/** Over once the back end has answered all of these, or takes too long. */
export const turnsTaken = (): Promise<unknown> => last
