/*
 * Shows a small page under a transparent button, and on a tap opens the same page large in a
 * dialog. The place of the tap is converted twice: from the shrunk page to the frame's full size,
 * where the nearest text is looked up, and from there to the large page. The result travels with
 * the dialog as the position of an empty marker, which scrolls itself into view.
 */
import { ZoomIn } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Dialog } from '@/ui/overlays/Dialog'
import { nearestWriting } from './nearestWriting'
import { WhitePage } from './WhitePage'

/** As wide as a printed letter. On a phone it is scrolled. */
const LARGE_REM = 51

/**
 * As a ref it runs when the marker is mounted, and does nothing for the null passed on removal.
 */
const bringToMiddle = (place: HTMLElement | null) =>
  place?.scrollIntoView({ block: 'center', inline: 'center' })

/** A page that is shrunk to fit. A tap shows it large, at the text nearest to the finger. */
export function PageToEnlarge(page: { html: string; format: string }) {
  const dialogs = useDialogPile<{ large: { left: string; top: string } }>()
  return (
    <div className="relative">
      <WhitePage title="Vista previa del CV" {...page} />
      <button
        type="button"
        aria-label="Ampliar la vista previa"
        className="absolute inset-0 cursor-zoom-in"
        onClick={({ currentTarget, clientX, clientY }) => {
          const { left, top, width } = currentTarget.getBoundingClientRect()
          const paper = currentTarget.parentElement!.querySelector('iframe')!
          // `offsetWidth` ignores the scaling, the button's width shows it. A letter page is 816
          // pixels wide; shown at 408 the scale is 2, and a tap 100 pixels from the left means 200
          // in the document.
          const scale = paper.offsetWidth / width
          const written = nearestWriting(
            paper.contentDocument!,
            (clientX - left) * scale,
            (clientY - top) * scale,
          )
          // Those 200 of 816 pixels become 12.5 of the 51 rem. Heights use the same ratio, because
          // the page keeps its proportions.
          const onLarge = (distance: number) => `${(distance * LARGE_REM) / paper.offsetWidth}rem`
          dialogs.open('large', { left: onLarge(written.x), top: onLarge(written.y) })
        }}
      >
        <ZoomIn className="absolute top-3 right-4 size-5 text-faint" />
      </button>
      <PiledDialog of={dialogs} name="large">
        {(control, tapped) => (
          <Dialog {...control} title="Vista previa" width="full">
            <div className="relative mx-auto" style={{ width: `${LARGE_REM}rem` }}>
              <WhitePage title="Vista previa ampliada" {...page} />
              <span ref={bringToMiddle} className="absolute" style={tapped} />
            </div>
          </Dialog>
        )}
      </PiledDialog>
    </div>
  )
}
