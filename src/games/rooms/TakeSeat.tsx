import { WhoseBalance } from '@/core/money/WhoseBalance'
import { Button } from '@/ui/Button'
import { JoinOutcome } from './JoinOutcome'
import type { useStakeRoomJoin } from './stakeRoomEntrances'
import { formatStake, type Wager } from './wager'

/** A link, or a code typed into the main lobby, leads into a room without a seat. */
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
