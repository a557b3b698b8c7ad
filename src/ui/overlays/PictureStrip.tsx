/*
 * Draws a row of equally wide pictures and keeps track of the one in sight. The scroll position
 * decides: arrows and dots only call `show`, which scrolls the strip, and the scroll events then
 * set `index`, just as a swipe does. The caller runs the hook and passes its result in as `state`,
 * so it can read the index or move the strip too.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type ComponentProps, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '@/ui/cx'

/** Which picture of a strip is in sight, read from the scrolling: swiping moves it too. */
export function usePictureStrip(count: number, startAt = 0) {
  const strip = useRef<HTMLDivElement>(null)
  const [index, setIndex] = useState(startAt)
  // Runs before the paint, so the strip doesn't flash its first picture. `instant` overrides the
  // strip's `scroll-smooth`, which would glide there.
  useLayoutEffect(() => {
    const left = startAt * (strip.current?.clientWidth ?? 0)
    strip.current?.scrollTo({ left, behavior: 'instant' })
  }, [startAt])
  // `show` adds `count` because `%` keeps a minus sign: of 5 pictures, -1 gives 4 % 5 = 4, and 5
  // gives 10 % 5 = 0.
  return {
    index,
    count,
    strip,
    /** Goes to a picture; after the last one comes the first. */
    show: (next: number) =>
      strip.current?.scrollTo({ left: ((next + count) % count) * strip.current.clientWidth }),
    onScroll: () => {
      const { scrollLeft = 0, clientWidth = 0 } = strip.current ?? {}
      // Rounding changes the index halfway between two pictures: 900 / 400 = 2.25 gives 2. Without
      // a width, 0 / 0 would store NaN.
      if (clientWidth > 0) setIndex(Math.round(scrollLeft / clientWidth))
    },
  }
}

/** A round button on a picture, with the same look in every theme. */
export const PictureButton = ({
  label,
  className,
  ...props
}: ComponentProps<'button'> & { label: string }) => (
  <button
    type="button"
    title={label}
    aria-label={label}
    {...props}
    className={cx(
      'grid size-11 shrink-0 place-items-center rounded-full bg-veil/60 text-white ring-1 ring-white/20 transition-colors duration-150 hover:bg-veil',
      className,
    )}
  />
)

/** Pictures side by side, one in sight at a time: swiped, or changed with arrows and dots. */
export function PictureStrip({
  state,
  pictures,
  renderPicture,
  className,
}: {
  state: ReturnType<typeof usePictureStrip>
  /**
   * Needs as many entries as the `count` given to the hook, by which `show` wraps, and no
   * duplicates, since the dots use them as keys.
   */
  pictures: readonly string[]
  /**
   * Must return one keyed element: the strip makes each direct child as wide as itself, and the
   * index is counted in such widths.
   */
  renderPicture: (src: string, index: number) => ReactNode
  className?: string
}) {
  const { index, strip, show, onScroll } = state
  return (
    <div className={cx('relative', className)}>
      <div
        ref={strip}
        onScroll={onScroll}
        className="no-scrollbar flex h-full snap-x snap-mandatory overflow-x-auto scroll-smooth *:w-full *:shrink-0 *:snap-center *:snap-always"
      >
        {pictures.map(renderPicture)}
      </div>
      {pictures.length > 1 && (
        <>
          <PictureButton
            label="Imagen anterior"
            onClick={() => show(index - 1)}
            className="absolute top-1/2 left-2 -translate-y-1/2"
          >
            <ChevronLeft />
          </PictureButton>
          <PictureButton
            label="Imagen siguiente"
            onClick={() => show(index + 1)}
            className="absolute top-1/2 right-2 -translate-y-1/2"
          >
            <ChevronRight />
          </PictureButton>
          <div className="absolute inset-x-0 bottom-0 flex justify-center">
            {pictures.map((src, at) => (
              <button
                key={src}
                type="button"
                aria-label={`Ir a imagen ${at + 1}`}
                aria-current={at === index || undefined}
                onClick={() => show(at)}
                className="group grid h-8 w-6 place-items-center"
              >
                <span className="size-2 rounded-full bg-white/50 shadow transition-[width] duration-150 group-aria-[current]:w-4 group-aria-[current]:bg-white" />
              </button>
            ))}
          </div>
        </>
      )}
    </div>
  )
}
