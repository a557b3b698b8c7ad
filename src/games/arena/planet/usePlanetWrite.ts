import type { FailureText } from '@/core/net/failures'
import type { PlanetState } from '../planetRecords'
import { useGameWrite } from '../play/useGameWrite'
import { planetQueries } from './queries'

interface PlanetWrite<Input, Answer> {
  send: (input: Input) => Promise<Answer>
  hasHappened?: (before: PlanetState, now: PlanetState, input: Input) => boolean
  failure: FailureText
  onSuccess?: (answer: Answer | undefined, input: Input) => void
}

/** Changes the planet; its whole state is read again afterwards, also when the answer got lost. */
export const usePlanetWrite = <Input = void, Answer = unknown>(write: PlanetWrite<Input, Answer>) =>
  useGameWrite({ ...write, state: planetQueries.state })
