import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { LackOfFires } from './LackOfFires'
import type { useStakeRoomJoin } from './stakeRoomEntrances'

/** What prevents a join: an earlier answer that is still missing, or too few Fires. */
export const JoinOutcome = ({ of: join }: { of: ReturnType<typeof useStakeRoomJoin> }) => (
  <>
    <OpenOutcome of={join}>{(code) => `Tu entrada a la sala ${code}.`}</OpenOutcome>
    <LackOfFires of={join.lack} />
  </>
)
