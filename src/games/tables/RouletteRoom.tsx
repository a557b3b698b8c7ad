/*
 * Plays one roulette table: the player picks a chip, presses fields on the board and spins the
 * wheel. Two hooks share the work, one for spins and one for bets, and Room passes values between
 * them. The spin state closes the board, while the bets decide what a spin starts with. When a
 * result is ready it is shown in a dialog, whose code is fetched while the wheel turns.
 */
import './roulette/roulette.css'
import { useDeferredValue, useEffect, useState } from 'react'
import { useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { statusOf } from '@/core/net/failures'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { GameRoom } from '@/games/rooms/GameRoom'
import { RoomGate } from '@/games/rooms/RoomGate'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { cx } from '@/ui/cx'
import { Board } from './roulette/Board'
import { Controls } from './roulette/Controls'
import { History } from './roulette/History'
import { RouletteWheel } from './roulette/RouletteWheel'
import { TableHeader } from './roulette/TableHeader'
import { useBets } from './roulette/useBets'
import { useSpins } from './roulette/useSpins'

const ResultDialog = lazyPart(() => import('./roulette/ResultDialog').then((m) => m.ResultDialog))

export function RouletteRoom() {
  const { code = '' } = useParams()
  // Keyed by code, so another table starts with its own chip, spin and bets.
  return <Room key={code} code={code} />
}

function Room({ code }: { code: string }) {
  // The amount each press on the board stakes. With chip 5, a pressed field is placed with
  // bet_amount 5, which is spread last and so overrides an amount that the field might carry.
  // Changing the chip doesn't touch the bets already placed.
  const [chip, setChip] = useState(1)
  // This must come before useBets, which needs isSpinning from it. What spinning needs in return,
  // hasBets and inTurn, is given later, when start is called.
  const spins = useSpins(code)
  const { isSpinning, result } = spins
  // While isUnsure is true the board is closed, just as during a spin. The board uses isSpinning
  // itself and not the deferred value, so it closes without waiting for the wheel.
  const { read, bets, isUnsure, place, clear, inTurn } = useBets(code, isSpinning)
  // Deferred, so that the pressed button reacts before the wheel.
  const isTurning = useDeferredValue(isSpinning)
  const hasBets = bets.length > 0
  // Shared by the wheel and the controls, so both start a spin in the same way, with the values of
  // the latest render.
  const spin = () => spins.start(hasBets, inTurn)
  useEffect(() => {
    // The spin gives time to load the dialog before its result is due. The dialog is keyed by the
    // wheel's angle, so a result at a new angle gets a fresh dialog instead of the state of the
    // last one.
    if (isSpinning) ResultDialog.preload()
  }, [isSpinning])

  // A query keeps its earlier data when a later read fails, so after a 404 the data is removed by
  // hand; otherwise the old table would still be passed to RoomGate. Other failures leave the last
  // known table in place.
  return (
    <RoomGate
      // A table that has closed isn't shown any more: its chips were paid back.
      read={statusOf(read.error) === 404 ? { ...read, data: undefined } : read}
      lobbyPath={paths.roulette}
      loading="Cargando mesa..."
      unknown="Mesa no encontrada"
      failure="No pudimos cargar la mesa"
    >
      {(table) => (
        <GameRoom light="#3d2012">
          <TableHeader {...{ table, inTurn }} />
          <div className="flex grow flex-col gap-x-5 xl:grid xl:grid-cols-[1fr_2fr_1fr] xl:content-center xl:items-center sideways:grid sideways:grid-cols-[1fr_17rem] sideways:grid-rows-[auto_1fr]">
            <div
              className={cx(
                'grid grid-cols-1 max-xl:-mx-4 max-xl:px-4 xl:gap-5 sideways:mx-0 sideways:px-0',
                // The wheel sticks to the top of a phone while it turns, and the board stays where
                // it was scrolled to.
                (isTurning || spins.isResultShown) &&
                  'top-(--bar-top) z-2 max-xl:sticky max-xl:bg-base',
              )}
            >
              <RouletteWheel
                isSpinning={isTurning}
                hasBets={hasBets}
                angle={spins.angle}
                onSpin={spin}
              />
              <History outcomes={table.lastNumbers ?? []} />
            </div>
            <Board
              bets={bets}
              isClosed={isSpinning || isUnsure}
              onPress={(field) => place({ ...field, bet_amount: chip })}
            />
            <UnderThumb>
              <Controls
                {...{ bets, chip, isSpinning, isUnsure }}
                onChip={setChip}
                onClear={clear}
                onSpin={spin}
              />
            </UnderThumb>
          </div>
          <MountOnOpen isOpen={spins.isResultShown} onClose={spins.hideResult}>
            {result && (
              <ResultDialog
                key={spins.angle}
                isOpen={spins.isResultShown}
                onClose={spins.hideResult}
                result={result}
                currency={table.currency_type}
              />
            )}
          </MountOnOpen>
        </GameRoom>
      )}
    </RoomGate>
  )
}
