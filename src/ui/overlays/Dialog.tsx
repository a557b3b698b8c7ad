import { Dialog as Base } from '@base-ui/react/dialog'
import { ArrowLeft, X } from 'lucide-react'
import { createContext, type ReactNode, use, useId, useRef } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { LayerId, useCloseRequests } from './layers'
import { mayLeave } from './unsavedWork'

const WIDTHS = {
  normal: 'sm:max-w-md',
  wide: 'sm:max-w-2xl',
  /** For `DialogColumns`. */
  columns: 'sm:max-w-md md:max-w-4xl',
  full: 'sm:max-w-5xl',
  /** For a table that is typed into. */
  sheet: 'sm:max-w-6xl',
}

export interface DialogProps {
  isOpen: boolean
  title: ReactNode
  /** A quiet line below the title, which says whom or what the dialog is about. */
  note?: ReactNode
  /** Without it the dialog can't be closed: no button, Escape, Back or press beside it does it. */
  onClose?: () => void
  closeLabel?: string
  /** Called once the dialog is out of sight: its owner can then drop the data for it. */
  onClosed?: () => void
  /** Adds a back button beside the title. */
  onBack?: () => void
  /** Keeps a press beside the dialog from closing it, where typed text would be lost. */
  ignoresBackdrop?: boolean
  /** Keeps the dialog open while its work is under way. */
  isBusy?: boolean
  width?: keyof typeof WIDTHS
  /**
   * Makes it a drawer as high as the screen: on the right for a cart, or a narrow one on the left
   * for a menu.
   */
  side?: 'right' | 'left'
  /** Makes the dialog fill the screen, with this behind its content. */
  scenery?: ReactNode
  children: ReactNode
}

const CARD = cx(
  'max-h-[94dvh] rounded-t-[28px] border sm:max-h-full sm:rounded-[24px]',
  'data-starting-style:translate-y-full data-ending-style:translate-y-full',
  'sm:data-starting-style:translate-y-0 sm:data-starting-style:scale-95 sm:data-starting-style:opacity-0',
  'sm:data-ending-style:translate-y-0 sm:data-ending-style:scale-95 sm:data-ending-style:opacity-0',
)
const FULL_SCREEN =
  'relative isolate h-full px-[max(0px,50%-32rem)] data-starting-style:opacity-0 data-ending-style:opacity-0'
const LEFT_DRAWER =
  'mr-auto h-full max-w-72! border-r data-starting-style:-translate-x-full data-ending-style:-translate-x-full'
const RIGHT_DRAWER =
  'h-full border-l data-starting-style:translate-x-full data-ending-style:translate-x-full'

const PointId = createContext('')

/** A dialog's question or sum: screen readers say it with the title, before the focused button. */
export const DialogPoint = (props: { className?: string; children: ReactNode }) => (
  <div id={use(PointId)} {...props} />
)

/** A sheet from below on a phone, a centred card on a desktop. The focus returns afterwards. */
export function Dialog({
  isOpen,
  title,
  note,
  onClose,
  closeLabel = 'Cerrar',
  onClosed,
  onBack,
  ignoresBackdrop = false,
  isBusy = false,
  width = 'normal',
  side,
  scenery,
  children,
}: DialogProps) {
  const isCard = !side && !scenery
  const popup = useRef<HTMLDivElement>(null)
  const noteId = useId()
  const pointId = useId()
  const requestClose = () => !isBusy && onClose && mayLeave(popup.current) && onClose()
  const id = useId()
  const closeBy = useCloseRequests(isOpen, requestClose, { id })
  return (
    <Base.Root
      open={isOpen}
      onOpenChange={(open, { event }) => open || closeBy(event)}
      onOpenChangeComplete={(open) => !open && onClosed?.()}
      disablePointerDismissal={ignoresBackdrop || !onClose}
    >
      <Base.Portal>
        <Base.Backdrop
          forceRender
          data-backdrop
          className="fixed inset-0 z-40 bg-veil/70 transition-opacity duration-200 data-ending-style:opacity-0 data-starting-style:opacity-0"
        />
        <Base.Viewport
          className={cx(
            'pointer-events-none fixed inset-0 z-40 flex',
            isCard ? 'items-end justify-center sm:items-center sm:p-6 sideways:p-2' : 'justify-end',
          )}
        >
          <Base.Popup
            ref={popup}
            data-width={width}
            aria-describedby={`${noteId} ${pointId}`}
            // The focus goes to the field that asks for it, else to the dialog itself, not to its
            // "Volver". Unlike `autoFocus`, `data-first-focus` lets the focus return afterwards.
            initialFocus={() =>
              popup.current?.contains(document.activeElement)
                ? false
                : (popup.current?.querySelector<HTMLElement>('[data-first-focus]') ?? popup.current)
            }
            className={cx(
              'flex w-full flex-col overflow-hidden border-line bg-panel shadow-2xl outline-none data-open:pointer-events-auto',
              'transition-[translate,opacity,scale] duration-200 ease-out',
              isCard ? CARD : scenery ? FULL_SCREEN : side === 'left' ? LEFT_DRAWER : RIGHT_DRAWER,
              !scenery && WIDTHS[width],
            )}
          >
            {scenery && <div className="absolute inset-0 -z-10">{scenery}</div>}
            {isCard && (
              <span aria-hidden className="mx-auto mt-3 h-1 w-10 rounded-full bg-line sm:hidden" />
            )}
            {/* This is no `header`, which would hide the page's own from screen readers, with the
                news in it. */}
            <div
              data-head
              className={cx(
                'flex items-center gap-3 px-5 pb-2 sm:pt-5 sideways:pt-2',
                isCard ? 'pt-3' : 'pt-5',
              )}
            >
              {onBack && (
                <IconButton
                  label="Volver"
                  icon={<ArrowLeft />}
                  disabled={isBusy}
                  onClick={() => mayLeave(popup.current) && onBack()}
                />
              )}
              <div className="min-w-0 flex-1">
                <Base.Title className="text-[1.25rem] leading-tight font-extrabold tracking-tight wrap-anywhere">
                  {title}
                </Base.Title>
                {note && (
                  <p id={noteId} className="text-note text-soft">
                    {note}
                  </p>
                )}
              </div>
              {onClose && (
                <IconButton
                  label={closeLabel}
                  icon={<X />}
                  disabled={isBusy}
                  onClick={requestClose}
                />
              )}
            </div>
            <div
              data-scroller
              className="min-h-0 grow scroll-pb-[min(10rem,60%)] overflow-y-auto overscroll-contain px-5 pt-2 pb-(--edge) [--edge:max(1.25rem,env(safe-area-inset-bottom))]"
            >
              <LayerId value={id}>
                <PointId value={pointId}>{children}</PointId>
              </LayerId>
            </div>
          </Base.Popup>
        </Base.Viewport>
      </Base.Portal>
    </Base.Root>
  )
}

/**
 * The dialog's content beside something short, such as a summary or a picture, which stays in sight
 * while the content scrolls. On a phone the short part comes first.
 */
export const DialogColumns = ({ aside, children }: { aside: ReactNode; children: ReactNode }) => (
  <div className="grid items-start gap-5 not-last:pb-4 in-[fieldset]:pb-4 md:grid-cols-2 md:gap-8">
    <div className="grid min-w-0 grid-cols-1 gap-4 md:sticky md:top-0">{aside}</div>
    <div className="grid min-w-0 grid-cols-1 gap-5">{children}</div>
  </div>
)

/** The end of a dialog, which stays in sight while its content scrolls. */
export function DialogFooter({ className, children }: { className?: string; children: ReactNode }) {
  return (
    // A sticky element stops at its box's padding, so it covers that by itself.
    <div
      className={cx(
        'sticky -bottom-(--edge) z-10 -mx-5 -mb-(--edge) bg-panel px-5 pt-4 pb-(--edge)',
        className,
      )}
    >
      {children}
    </div>
  )
}

/** The buttons that end a dialog, side by side. */
export const DialogActions = ({ children }: { children: ReactNode }) => (
  <DialogFooter className="flex flex-wrap justify-end gap-3 *:flex-1 *:px-3 md:in-data-[width=columns]:*:max-w-52">
    {children}
  </DialogFooter>
)
