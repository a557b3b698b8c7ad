/*
 * Shows titled texts one below the other in a wide dialog, and passes all its other props on to
 * `Dialog`.
 */
import type { DialogControl } from '@/core/dialogPile'
import { Dialog } from '@/ui/Dialog'

/**
 * The titles serve as React keys, so no two sections of a guide may share one.
 */
export function GuideDialog({
  sections,
  ...dialog
}: DialogControl & {
  title: string
  note: string
  sections: readonly (readonly [title: string, text: string])[]
}) {
  return (
    <Dialog {...dialog} width="wide">
      {/* The keyboard can scroll only what it can reach. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex */}
      <div tabIndex={0} className="grid gap-4 outline-none">
        {sections.map(([title, text]) => (
          <section key={title}>
            <h3 className="font-bold">{title}</h3>
            <p className="text-soft">{text}</p>
          </section>
        ))}
      </div>
    </Dialog>
  )
}
