/*
 * Draws how far a raffle's numbers are sold, as a line of counts over a bar, or as the bar alone
 * where a card writes its own text.
 */
import { formatCount } from '@/core/format'

/**
 * Progress is printed as given, so any rounding is up to the caller.
 */
export function SalesProgress({
  sold,
  available,
  progress,
  fill,
}: {
  sold: number
  available: number
  /** In percent. */
  progress: number
  /** A CSS background, in place of the accent. */
  fill?: string
}) {
  return (
    <div className="grid gap-1.5">
      <p className="flex flex-wrap justify-between gap-x-2 text-note text-soft">
        <span>{formatCount(sold)} vendidos</span>
        <b className="text-ink">{progress}% completado</b>
        <span>{formatCount(available)} disponibles</span>
      </p>
      <SalesBar progress={progress} fill={fill} />
    </div>
  )
}

/**
 * The fill's width is the percentage, capped by max-w-full. Without a fill the inline background
 * is undefined and the accent class shows.
 */
export const SalesBar = ({ progress, fill }: { progress: number; fill?: string }) => (
  <div
    role="progressbar"
    aria-label="Números vendidos"
    aria-valuenow={progress}
    className="h-2.5 overflow-hidden rounded-full bg-line"
  >
    <div
      className="h-full max-w-full origin-left rounded-full bg-accent transition-[scale] duration-1000 starting:scale-x-0"
      style={{ width: `${progress}%`, background: fill }}
    />
  </div>
)
