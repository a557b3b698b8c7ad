import type { QueryKey } from '@tanstack/react-query'
import type { FailureText } from '@/core/net/failures'
import { useWrite } from '@/core/writes/useWrite'
import type { PlanetState } from '../planetRecords'
import { alertFailure } from '../play/alertFailure'
import { type GameWrite, useGameWrite } from '../play/useGameWrite'
import { planetQueries } from './queries'

type PlanetWrite<Input, Answer> = Omit<GameWrite<Input, Answer, PlanetState, QueryKey>, 'state'>

/** Changes the planet. Its whole state is read again afterwards, also after a lost answer. */
export const usePlanetWrite = <Input = void, Answer = unknown>(write: PlanetWrite<Input, Answer>) =>
  useGameWrite({ ...write, name: `planet-${write.name}`, state: planetQueries.state })

/** For a request that changes nothing, and can simply be made again. */
export const usePlanetLook = <Answer>({
  failure: fallback,
  ...look
}: {
  send: () => Promise<Answer>
  failure: FailureText
  onSuccess: (answer: Answer) => void
}) =>
  useWrite<void, Answer>({
    ...look,
    refreshes: { nothingBecause: 'it changes nothing' },
    failure: null,
    onFailure: (failure) => alertFailure(failure, fallback),
  })
