import { type ReactNode, useState } from 'react'
import { cx } from './cx'

/**
 * A picture that fills its box. If one doesn't load, the next is tried, and the sign comes last.
 */
export function Photo({
  sources,
  sign,
  isFirstInSight = false,
  className,
}: {
  sources: readonly (string | null | undefined)[]
  sign?: ReactNode
  /** Loads first; other photos wait until they are near the screen. */
  isFirstInSight?: boolean
  className?: string
}) {
  const [failed, setFailed] = useState<readonly string[]>([])
  const src = sources.find((source) => source && !failed.includes(source))
  return (
    <span
      aria-hidden
      className={cx(
        'grid grid-cols-1 grid-rows-1 place-items-center overflow-hidden bg-raised text-faint',
        className,
      )}
    >
      {src ? (
        <img
          src={src}
          alt=""
          decoding="async"
          loading={isFirstInSight ? 'eager' : 'lazy'}
          fetchPriority={isFirstInSight ? 'high' : undefined}
          className="size-full object-cover"
          onError={() => setFailed([...failed, src])}
        />
      ) : (
        sign
      )}
    </span>
  )
}
