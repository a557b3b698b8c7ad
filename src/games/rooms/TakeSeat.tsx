import { WhoseBalance } from '@/core/money/WhoseBalance'
import { Button } from '@/ui/Button'
import { JoinOutcome } from './JoinOutcome'
import type { useStakeRoomJoin } from './stakeRoomEntrances'
import { formatStake, type Wager } from './wager'

/** Offers a seat to a person who has come into the room without one, by a link or by its code. */
export function TakeSeat({
  room: { code, bet_amount, mode },
  join,
}: {
  room: Wager & { code: string }
  join: ReturnType<typeof useStakeRoomJoin>
}) {
  return (
    <>
      <JoinOutcome of={join} />
      <WhoseBalance />
      <Button isBusy={join.isRunning} disabled={!!join.open} onClick={() => void join.run(code)}>
        Unirse por {formatStake(bet_amount, mode)}
      </Button>
    </>
  )
}
