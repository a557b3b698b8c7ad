import { CircleCheck, CircleX, X } from 'lucide-react'
import { type RefObject, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { cx } from '@/ui/cx'
import { Spinner } from '@/ui/Spinner'
import { currentToasts, inSight, type Toast, toast, TOAST_MS, watchToasts } from './toast'

const ICONS = {
  plain: null,
  success: <CircleCheck className="size-5 text-good-on-veil" />,
  error: <CircleX className="size-5 text-bad-on-veil" />,
  loading: <Spinner className="size-4" />,
}

const LOOK_EVERY_MS = 200
/** The titles of open dialogs; a dialog that is closing no longer counts. */
const OPEN_HEADS = '[role=dialog][data-open] > :is([data-head], nav)'

/** How far toasts move down, so that they don't cover an open dialog's title and close button. */
function useRoomBelowTitle(list: RefObject<HTMLElement | null>, isNeeded: boolean) {
  const [shiftPx, setShiftPx] = useState(0)
  useEffect(() => {
    if (!isNeeded) return
    const look = () => {
      // A button that moved away during a press would miss it.
      if (list.current?.querySelector(':active')) return
      const head = [...document.querySelectorAll(OPEN_HEADS)].at(-1)?.getBoundingClientRect()
      const edge = list.current?.parentElement?.getBoundingClientRect().top ?? 0
      const isInTheWay = head && head.top < edge + (list.current?.offsetHeight ?? 0)
      setShiftPx(isInTheWay ? Math.max(0, head.bottom - edge) : 0)
    }
    const first = requestAnimationFrame(look)
    const timer = setInterval(look, LOOK_EVERY_MS)
    return () => {
      cancelAnimationFrame(first)
      clearInterval(timer)
    }
  }, [list, isNeeded])
  return shiftPx
}

/** Shows all toasts, one below the other; screens call `toast`. */
export function ToastHost() {
  const toasts = useSyncExternalStore(watchToasts, currentToasts)
  const list = useRef<HTMLOListElement>(null)
  const shiftPx = useRoomBelowTitle(list, toasts.length > 0)
  return (
    <section
      aria-label="Avisos"
      aria-live="polite"
      // `visible`, because a full-screen game hides the page behind it.
      className="pointer-events-none visible fixed inset-x-4 top-[max(0.5rem,env(safe-area-inset-top))] z-10030 print:hidden"
    >
      <ol
        ref={list}
        className="mx-auto grid max-w-sm gap-2 sideways:in-data-night:mx-0 sideways:in-data-night:max-w-60 sideways:in-data-[night=right]:ml-auto"
        style={{ transform: `translateY(${shiftPx}px)` }}
      >
        {inSight(toasts).map((one, place) => (
          <ToastCard key={one.id} shown={one} place={place} />
        ))}
      </ol>
    </section>
  )
}

function ToastCard({ shown, place }: { shown: Toast; place: number }) {
  const { id, kind, text, icon = ICONS[kind], action, onClose } = shown
  const close = () => {
    toast.dismiss(id)
    onClose?.()
  }
  // Toasts further down stay longer, because the ones above are read first. Successes don't: after
  // several presses in a row, a pile of "Hecho" would cover what comes next.
  const [waitMs] = useState(kind === 'success' ? 0 : place * TOAST_MS)
  /** Whether the toast's button has the focus, and is about to be pressed. */
  const [isHeld, setIsHeld] = useState(false)
  useEffect(() => {
    if (shown.duration === Infinity || isHeld) return
    let timer: ReturnType<typeof setTimeout>
    // The time rests while the page is hidden: an unread "Enviado" would lead to a second payment.
    const begin = () => {
      clearTimeout(timer)
      if (document.hidden) return
      timer = setTimeout(() => toast.dismiss(shown.id), waitMs + shown.duration)
    }
    begin()
    document.addEventListener('visibilitychange', begin)
    return () => {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', begin)
    }
  }, [shown, waitMs, isHeld])

  return (
    <li
      data-notice
      onFocus={() => setIsHeld(true)}
      onBlur={() => setIsHeld(false)}
      className={cx(
        'flex min-h-12 animate-appear flex-wrap items-center gap-x-3 gap-y-1 rounded-card border border-white/15 bg-veil/90 px-4 py-2 text-white shadow-2xl backdrop-blur',
        // A toast without a button lets presses through to what is below it.
        action && 'pointer-events-auto pr-1',
      )}
    >
      {icon && <span className="flex shrink-0">{icon}</span>}
      {/* A long button goes below the text and doesn't squeeze it. */}
      <span className="min-w-0 flex-1 basis-32 wrap-anywhere">{text}</span>
      {action && (
        <span className="ml-auto flex shrink-0 items-center">
          <button
            type="button"
            className="min-h-11 rounded-full bg-white/15 px-3 text-note font-semibold"
            onClick={() => {
              close()
              action.onClick()
            }}
          >
            {action.label}
          </button>
          <button
            type="button"
            aria-label="Quitar aviso"
            className="grid size-11 place-items-center"
            onClick={close}
          >
            <X className="size-4" />
          </button>
        </span>
      )}
    </li>
  )
}
