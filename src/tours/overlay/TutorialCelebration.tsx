/*
 * Covers the screen with confetti and a message, and tells its owner through `onDone` when the
 * celebration is over. The look of the pieces is drawn at random once, at mount, and kept in
 * state. A timer and an optional button both end it through the same `finish`, and the `isDone`
 * flag that this sets takes the timer away and marks the button as busy.
 */
import { type CSSProperties, useState } from 'react'
import { Button } from '@/ui/Button'
import { useTimeout } from '@/ui/useTimeout'

const COLOURS = [
  '#22d3ee',
  '#a855f7',
  '#ec4899',
  '#f59e0b',
  '#10b981',
  '#3b82f6',
  '#f43f5e',
  '#8b5cf6',
]

const between = (min: number, max: number) => min + Math.random() * (max - min)

function cutPiece(): CSSProperties & Record<'--turn', string> {
  // The width is drawn first, as the height follows from it: a width of 10 gives a height of 16,
  // so small and large pieces keep the same shape.
  const width = between(6, 12)
  return {
    left: `${between(0, 100)}%`,
    width,
    height: width * 1.6,
    background: COLOURS[Math.floor(Math.random() * COLOURS.length)],
    animationDelay: `${between(0, 1.5)}s`,
    animationDuration: `${between(2.5, 4.5)}s`,
    '--turn': `${between(0, 360)}deg`,
  }
}

/** Confetti over the whole screen. It ends after a while, or at a press. */
export function TutorialCelebration({
  title = 'Felicidades!',
  subtitle = '',
  durationMs = 4000,
  pieceCount = 60,
  onDone,
  showContinueButton = true,
}: {
  title?: string
  subtitle?: string
  /** 0 waits for a press. */
  durationMs?: number
  pieceCount?: number
  onDone: () => void
  /**
   * Without the button only the timer calls `finish`, so hiding it needs a `durationMs` above 0.
   */
  showContinueButton?: boolean
}) {
  // The initializer runs at mount only. Drawing the pieces during render would give them new
  // places and colours when `isDone` changes.
  const [pieces] = useState(() => Array.from({ length: pieceCount }, cutPiece))
  const [isDone, setIsDone] = useState(false)
  const finish = () => {
    setIsDone(true)
    onDone()
  }
  useTimeout(durationMs > 0 && !isDone ? durationMs : null, finish)
  return (
    <div className="pointer-events-none fixed inset-0 z-10020 grid place-items-center overflow-hidden p-6">
      {pieces.map((style, index) => (
        <span key={index} aria-hidden className="tour-confetti absolute -top-7.5" style={style} />
      ))}
      <div className="tour-cheer grid justify-items-center gap-3 text-center text-white">
        <div role="status" className="grid gap-3 text-[2rem] leading-tight font-extrabold">
          {`🎉 ${title} 🎉`}
          {subtitle && <span className="max-w-md text-[0.55em] font-semibold">{subtitle}</span>}
        </div>
        {showContinueButton && (
          <Button
            // oxlint-disable-next-line jsx-a11y/no-autofocus -- the only control on the screen
            autoFocus
            isBusy={isDone}
            className="tour-late pointer-events-auto mt-3"
            onClick={finish}
          >
            Continuar
          </Button>
        )}
      </div>
    </div>
  )
}
