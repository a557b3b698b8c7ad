/*
 * Puts the board, its notices and the tower menus on one page around a running game. The engine in
 * `gameRef` is changed in place by presses and buttons, while React renders from `hud` and the
 * state kept here. A press on the board goes through `press`, which selects a tower or builds one,
 * and `select` keeps the engine's selection and React's copy in step. In planet mode the towers
 * must have been read before presses count.
 */
import { useState } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { useBackStep } from '../play/useBackStep'
import type { Cell } from './board'
import { BuildMenu, TowerNote } from './BuildMenu'
import { DefenceBoard, DefenceLayout } from './DefenceBoard'
import { NEW_GAME } from './DefenderEngine'
import type { Tower } from './entities'
import { GameHeader } from './GameHeader'
import { GameNotice } from './GameNotice'
import type { TowerKey } from './kinds'
import { sendScore } from './sendScore'
import { TowerMenu } from './TowerMenu'
import { useBoardView } from './useBoardView'
import { useDefence } from './useDefence'
import { useLeftGame } from './useLeftGame'
import { takePaidMoney } from './useMoneyInjection'
import { usePlanetTowers } from './usePlanetTowers'
import { useUpgrades } from './useUpgrades'

const LEAVE_GAME = 'Tu partida sigue en marcha. ¿Salir y perderla?'
const LEAVE_PLANET = 'Tu defensa sigue en marcha. ¿Salir? Tus torres quedan guardadas.'

export function DefenderGame({
  isPlanetDefense,
  onLeave,
}: {
  /** Whether the game begins with the planet's own towers, and stores them. */
  isPlanetDefense: boolean
  onLeave: () => void
}) {
  // What the next press on an empty cell builds.
  const [buildKind, setBuildKind] = useState<TowerKey>('basica')
  /** How many results are still being sent. */
  const [unsaved, setUnsaved] = useState(0)
  /** The selected tower, as a copy from the last press or change. */
  const [selected, setSelected] = useState<Tower | null>(null)

  const { canvasRef, gameRef, hud, isPaused, setPaused } = useDefence({
    onStep: takePaidMoney,
    // The wave in which the game was lost doesn't count: a loss in wave 4 sends 3, and one in wave
    // 1 has nothing to send.
    onLost({ wave }) {
      if (wave === 1) return
      // A count and not a flag, since a retried game can be lost while the result before it is
      // still on its way.
      setUnsaved((count) => count + 1)
      void sendScore(wave - 1).then(() => setUnsaved((count) => count - 1))
    },
  })
  const planet = usePlanetTowers(isPlanetDefense, gameRef)
  const isReady = planet.state === 'there'
  useBoardView(canvasRef, gameRef)

  // The engine changes towers in place, which React wouldn't notice. Each call therefore stores a
  // fresh copy, and the engine gets just the id. Without a tower both selections are cleared.
  const select = (tower?: Tower) => {
    gameRef.current!.selectedTowerId = tower?.id ?? null
    setSelected(tower ? { ...tower } : null)
  }
  // Returns false only when a tower was to be built and couldn't be, for instance for lack of
  // money. Presses that are ignored or that select a tower return true.
  const press = (cell: Cell) => {
    const game = gameRef.current!
    if (game.gameOver || game.isPaused || !isReady) return true
    const tower = game.towerAt(cell)
    // Also runs for an empty cell, so pressing beside a tower closes its menu, whether or not
    // something gets built there.
    select(tower)
    if (tower) return true
    const isBuilt = game.placeTower(...cell, buildKind)
    if (isBuilt) planet.keep()
    return isBuilt
  }
  // With towers or bought money in the game, Back only opens the pause.
  const isPrecious = !hud.gameOver && (hud.hasStarted || hud.money !== NEW_GAME.money)
  // Off during the pause, so a further Back isn't turned into a pause again.
  useBackStep(isPrecious && !isPaused, () => setPaused(true))
  useLeftGame({
    isPlanetDefense,
    gameRef,
    isPrecious,
    isReady,
    // A resumed game waits in the pause until the player goes on.
    onResume: () => setPaused(true),
  })
  // After `useLeftGame`: the upgrades also count for the towers of a resumed game.
  useUpgrades({ isPlanetDefense, gameRef, isReady })
  // `keep` has to come first, because `restart` throws the towers away. The selection is cleared
  // as its tower no longer exists, and a planet's game then reads its stored towers again, since
  // `restart` leaves the board empty.
  const retry = () => {
    planet.keep()
    gameRef.current!.restart()
    select()
    if (isPlanetDefense) planet.readAgain()
  }

  // During the pause the tower's menu is hidden, but the selection stays and the menu returns
  // afterwards.
  const isChoosing = selected !== null && !isPaused
  return (
    <DefenceLayout>
      {isPrecious && <AskBeforeLeaving question={isPlanetDefense ? LEAVE_PLANET : LEAVE_GAME} />}
      <GameHeader hud={hud} isPaused={isPaused} onPause={() => setPaused(!isPaused)} />
      <DefenceBoard canvas={canvasRef} game={gameRef} onPress={press}>
        <GameNotice
          {...{ hud, isPaused }}
          isSaving={unsaved > 0}
          towers={planet.state}
          onResume={() => setPaused(false)}
          onRetry={retry}
          onReadAgain={planet.readAgain}
          onLeave={onLeave}
        />
      </DefenceBoard>
      <div className="grid content-start gap-3">
        <div className={cx(isChoosing && 'sideways:hidden')}>
          <TowerNote kind={buildKind} />
        </div>
        {isPlanetDefense && isReady && !hud.hasStarted && (
          <Card className="grid justify-items-center gap-2 p-3! text-center sideways:contents">
            <Button
              isWide
              className="sideways:text-note"
              onClick={() => (gameRef.current!.hasStarted = true)}
            >
              EMPEZAR DEFENSA AHORA
            </Button>
            <p className="text-note text-soft sideways:hidden">
              Tus torres están posicionadas. Prepárate antes de iniciar.
            </p>
          </Card>
        )}
        <UnderThumb>
          <div className="grid gap-2">
            {isChoosing && (
              <TowerMenu
                tower={selected}
                money={hud.money}
                onClose={() => select()}
                onUpgrade={() => {
                  // `selected` is only a copy, so the real tower is found by its cell.
                  const { gridX, gridY } = selected
                  if (gameRef.current!.upgradeTower(gridX, gridY)) {
                    // Selects the same tower again to replace the copy, or the menu would go on
                    // showing the old level and figures. If the upgrade was refused, nothing has
                    // changed and the copy still holds.
                    select(gameRef.current!.towerAt([gridX, gridY]))
                  }
                }}
                onSell={() =>
                  gameRef.current!.sellTower(selected.gridX, selected.gridY) && select()
                }
              />
            )}
            <div className={cx(isChoosing && '[@media(height<50rem)]:hidden')}>
              <BuildMenu chosen={buildKind} onChoose={setBuildKind} money={hud.money} sign="💰 " />
            </div>
          </div>
        </UnderThumb>
      </div>
    </DefenceLayout>
  )
}
