import { useQuery } from '@tanstack/react-query'
import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { type Point, zoomAbout } from '../play/points'
import { useBackStep } from '../play/useBackStep'
import { useGestures } from '../play/useGestures'
import { cellAt } from './board'
import { BuildHint, BuildMenu } from './BuildMenu'
import { DefenceBoard } from './DefenceBoard'
import { multipliersOf, NEW_GAME } from './DefenderEngine'
import type { Tower } from './entities'
import { GameHeader } from './GameHeader'
import { GameNotice } from './GameNotice'
import { keepTowers } from './keptTowers'
import type { TowerKey } from './kinds'
import { defenderQueries } from './queries'
import { sendScore } from './sendScore'
import { TowerMenu } from './TowerMenu'
import { useDefence } from './useDefence'
import { usePlanetTowers } from './usePlanetTowers'

const [LEAST_ZOOM, MOST_ZOOM] = [0.4, 4]

export function DefenderGame({
  isPlanetDefense,
  beforeLeaving,
  onLeave,
}: {
  /** Begins with the planet's own towers, and keeps them. */
  isPlanetDefense: boolean
  /** The exit isn't the only way to the menu: Back leads there too. */
  beforeLeaving: Ref<() => void>
  onLeave: () => void
}) {
  const levels = useQuery(defenderQueries.levels).data
  const [buildKind, setBuildKind] = useState<TowerKey>('basica')
  /** As it was when it was last looked at. */
  const [selected, setSelected] = useState<Tower | null>(null)
  const [isPaused, setIsPaused] = useState(false)

  const { canvasRef, gameRef, hud } = useDefence({
    onLost: ({ wave }) => wave > 1 && void sendScore(wave - 1),
  })
  useEffect(() => {
    if (levels) gameRef.current?.applyMetaUpgrades(multipliersOf(levels))
  }, [levels, gameRef])
  const planet = usePlanetTowers(isPlanetDefense, (towers) => gameRef.current?.importTowers(towers))
  const isReady = planet.state === 'there'

  useGestures(canvasRef, {
    onPan: (dx, dy) => {
      const { offset } = gameRef.current!
      const scale = canvasRef.current!.width / canvasRef.current!.clientWidth
      gameRef.current!.offset = { x: offset.x + dx * scale, y: offset.y + dy * scale }
    },
    onPinch: (before, now, at) =>
      zoomAbout(gameRef.current!, now / before, at, LEAST_ZOOM, MOST_ZOOM),
    onWheel: (turn, at) =>
      zoomAbout(gameRef.current!, turn > 0 ? 0.9 : 1.1, at, LEAST_ZOOM, MOST_ZOOM),
  })

  const select = (tower?: Tower) => {
    gameRef.current!.selectedTowerId = tower?.id ?? null
    setSelected(tower ? { ...tower } : null)
  }
  const keepPlanetTowers = () => {
    if (isPlanetDefense && isReady) void keepTowers(gameRef.current!.exportTowers())
  }
  const press = ({ x, y }: Point) => {
    const engine = gameRef.current
    if (!engine || engine.gameOver || engine.isPaused || !isReady) return
    const cell = cellAt(engine.screenToGame(x, y))
    const tower = engine.towerAt(cell)
    select(tower)
    if (!tower && engine.placeTower(...cell, buildKind)) keepPlanetTowers()
  }
  const setPaused = (isOn: boolean) => {
    gameRef.current!.isPaused = isOn
    setIsPaused(isOn)
  }
  // What was built or bought is not lost to a slip of the thumb.
  const isPrecious = hud.hasStarted || hud.money !== NEW_GAME.money
  useBackStep(isPrecious && !hud.gameOver && !isPaused, () => setPaused(true))
  useImperativeHandle(beforeLeaving, () => keepPlanetTowers)
  const retry = () => {
    gameRef.current!.restart()
    select()
    if (isPlanetDefense) planet.readAgain()
  }

  const isChoosing = selected !== null && !isPaused
  return (
    <div className="grid grow content-start gap-3 xl:grid-cols-[752px_1fr] xl:grid-rows-[auto_1fr] sideways:grid-cols-[auto_1fr] sideways:grid-rows-[auto_1fr]">
      <GameHeader hud={hud} isPaused={isPaused} onPause={() => setPaused(!isPaused)} />
      <DefenceBoard canvas={canvasRef} onPress={press}>
        <GameNotice
          {...{ hud, isPaused }}
          towers={planet.state}
          onResume={() => setPaused(false)}
          onRetry={retry}
          onReadAgain={planet.readAgain}
          onLeave={onLeave}
        />
      </DefenceBoard>
      <div className="grid content-start gap-3">
        {!isPlanetDefense && !hud.hasStarted && (
          <div className="sideways:hidden">
            <BuildHint />
          </div>
        )}
        {isPlanetDefense && isReady && !hud.hasStarted && (
          <Card className="grid justify-items-center gap-2 p-3! text-center">
            <Button onClick={() => (gameRef.current!.hasStarted = true)}>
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
                  const { gridX, gridY } = selected
                  if (gameRef.current!.upgradeTower(gridX, gridY)) {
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
    </div>
  )
}
