import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useAnimationFrame } from '@/core/canvas/useAnimationFrame'
import { useIsHidden } from '@/ui/overlays/layers'
import { DefenderEngine, NEW_GAME } from './DefenderEngine'

/** The figures of the game that a screen shows. */
export type DefenderHud = Pick<
  DefenderEngine,
  'money' | 'baseHealth' | 'gameOver' | 'wave' | 'hasStarted'
>

const hudOf = ({ money, baseHealth, gameOver, wave, hasStarted }: DefenderHud): DefenderHud => ({
  money,
  baseHealth,
  gameOver,
  wave,
  hasStarted,
})
const isCurrent = (hud: DefenderHud, game: DefenderEngine) =>
  Object.entries(hud).every(([figure, value]) => game[figure as keyof DefenderHud] === value)

interface Steps {
  onBegin?: (game: DefenderEngine) => void
  /** Called before the game's own step of each frame. */
  onStep?: (game: DefenderEngine, ms: number) => void
  /** Called once, when the core falls. */
  onLost?: (game: DefenderEngine) => void
}

/**
 * Plays a game on a canvas while the screen is open, and returns its figures. The screen renders
 * only when one of them changes.
 */
export function useDefence({ onBegin, onStep, onLost }: Steps) {
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const gameRef = useRef<DefenderEngine>(null)
  const [hud, setHud] = useState(() => hudOf(NEW_GAME))
  const shown = useRef(hud)
  const [isPaused, setIsPaused] = useState(false)

  const begin = useEffectEvent((engine: DefenderEngine) => onBegin?.(engine))
  useEffect(() => {
    const engine = new DefenderEngine(canvasRef.current!)
    gameRef.current = engine
    begin(engine)
    return () => {
      gameRef.current = null
    }
  }, [])

  // The game rests while something covers it: a player who reads a message doesn't see the enemies.
  const isHidden = useIsHidden()
  useAnimationFrame((ms) => {
    const engine = gameRef.current
    if (!engine || isHidden) return
    onStep?.(engine, ms)
    engine.update(ms)
    engine.draw()
    if (isCurrent(shown.current, engine)) return
    const wasOver = shown.current.gameOver
    shown.current = hudOf(engine)
    setHud(shown.current)
    if (engine.gameOver && !wasOver) onLost?.(engine)
  })
  const setPaused = (isOn: boolean) => {
    gameRef.current!.isPaused = isOn
    setIsPaused(isOn)
  }
  return { canvasRef, gameRef, hud, isPaused, setPaused }
}
