/*
 * Shows the transport board: a choice of tabs, the lists of rides and deliveries, and the dialogs
 * opened from them. The address or a press sets the tab, a deferred copy of it goes to `useBoard`,
 * and the one `board` that comes back feeds the lists, the loading and error line and both
 * dialogs. As they all share that object, a step taken in a dialog and one taken on a card go
 * through the same state. `useBoard` is therefore called once, here, and its result handed down.
 */
import { useDeferredValue, useState } from 'react'
import { useLocation, useSearchParams } from 'react-router'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { hasFailed } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { DeliveriesBoard, RidesBoard } from './board/lists'
import { type Board, useBoard } from './board/useBoard'
import type { TransportBoardTab } from './queries'
import { useLivePositions } from './trip/useLivePositions'

/**
 * Both dialogs are fetched by a dynamic import, apart from the page's own code. The `then` picks
 * the named export out of the module, so renaming the component means changing this line too.
 */
const RequestTrackingModal = lazyPart(() =>
  import('./board/RequestTrackingModal').then((m) => m.RequestTrackingModal),
)
const TransportInvoiceModal = lazyPart(() =>
  import('./board/TransportInvoiceModal').then((m) => m.TransportInvoiceModal),
)

/**
 * Serves both as the buttons, in this order, and as the list of values accepted from the address.
 * `as const` keeps each value a literal type, which lets `linked` be stored as a
 * `TransportBoardTab` without a cast.
 */
const TABS = [
  { value: 'ambos', label: 'Ambos' },
  { value: 'personas', label: 'Personas' },
  { value: 'tiendas', label: 'Tiendas' },
] as const

/** The tab that the address asks for, at every visit: a message may lead here from another tab. */
function useTab() {
  // The router gives each navigation a new key, even one to the same address. That tells a second
  // visit to `?tab=tiendas` from a mere render, so the link works again after the user has pressed
  // another tab.
  const { key: visit } = useLocation()
  const asked = useSearchParams()[0].get('tab')
  // A missing or unknown value gives undefined: `?tab=tiendas` yields 'tiendas', while `?tab=otro`
  // starts the page on 'ambos'.
  const linked = TABS.find(({ value }) => value === asked)?.value
  const [tab, setTab] = useState<TransportBoardTab>(linked ?? 'ambos')
  const [seen, setSeen] = useState(visit)
  // State is set during render on purpose: React renders again before it paints, so the old tab
  // doesn't flash as it would with an effect. `seen` must be updated in the same block, or the
  // condition would stay true and the render would loop.
  if (seen !== visit) {
    setSeen(visit)
    // A visit that names no valid tab leaves the current one as it is.
    if (linked) setTab(linked)
  }
  return [tab, setTab] as const
}

/** Where drivers find rides and deliveries, take them and carry them out. */
export function TransportPage() {
  const [chosenTab, setTab] = useTab()
  // The pressed tab shows at once, and its cards right after.
  const tab = useDeferredValue(chosenTab)
  // Takes the deferred tab, as the lists below do, so that the board and the layout change
  // together. Only the row of buttons uses `chosenTab`.
  const board = useBoard(tab)
  const { isDriver } = board.viewer
  // A driver gets both lists on 'ambos', rides alone on 'personas' and deliveries alone on
  // 'tiendas'. Rides are never shown to anyone else, whatever the tab.
  const [hasRides, hasDeliveries] = [isDriver && tab !== 'tiendas', tab !== 'personas']
  const hasBoth = hasRides && hasDeliveries
  const isWide = useMediaQuery('(min-width: 64rem)', { noSsr: true })
  // One list alone spreads its cards over two columns on a wide screen. With both, the lists
  // themselves stand side by side from the `lg` width, so each keeps to one column. The 64rem
  // above is Tailwind's default for `lg`; the two belong together.
  const list = { board, columns: isWide && !hasBoth ? 2 : 1 }

  return (
    <div className="mx-auto grid w-full max-w-6xl grid-cols-1 gap-4">
      <div className="flex flex-wrap items-center justify-between gap-3">
        <h1 className="text-title">Transporte</h1>
        <SegmentedChoice
          isLabelHidden
          label="Solicitudes"
          className="w-full sm:w-96"
          options={TABS.filter(({ value }) => isDriver || value !== 'personas')}
          value={chosenTab}
          onChange={setTab}
        />
      </div>
      <ReadState reads={hasDeliveries ? [board.requests, board.orders] : [board.requests]} />
      <div className={cx('grid grid-cols-1 items-start gap-6', hasBoth && 'lg:grid-cols-2')}>
        {hasRides && <RidesBoard {...list} />}
        {hasDeliveries && <DeliveriesBoard {...list} />}
      </div>
      <BoardDialogs board={board} />
    </div>
  )
}

/**
 * The caller leaves the orders out when no deliveries are shown, so a failure of a list that isn't
 * on screen raises no alert.
 */
function ReadState({ reads }: { reads: Board['requests' | 'orders'][] }) {
  // Failure goes before loading: if one read has failed while the other is pending, the alert
  // shows and not the spinner. The button repeats only the failed reads and stays busy while one
  // of them is being fetched.
  const failed = reads.filter((read) => read.isError || hasFailed(read))
  if (failed.length > 0) {
    return (
      <div role="alert">
        <Notice tone="bad">
          <p className="mb-2">Error al cargar datos. Revisa tu conexión o vuelve a intentar.</p>
          <Button
            look="quiet"
            size="small"
            isBusy={failed.some((read) => read.isFetching)}
            onClick={() => failed.forEach((read) => void read.refetch())}
          >
            Reintentar
          </Button>
        </Notice>
      </div>
    )
  }
  return (
    reads.some((read) => read.isPending) && (
      <p role="status" className="flex items-center gap-3 text-soft">
        <Spinner className="size-4 text-accent" />
        Cargando solicitudes...
      </p>
    )
  )
}

function BoardDialogs({ board }: { board: Board }) {
  const { dialogs, viewer, steps, reports } = board
  // Called here and not in the callback below, because a hook must run on every render, whether or
  // not a dialog is open.
  const positionsOf = useLivePositions()
  return (
    <>
      <PiledDialog of={dialogs} name="tracking">
        {(control, opened) => {
          // `opened` is the request that the dialog was opened with. What is shown, the check
          // whether it's listed and the driver's position all go by the result of `board.current`,
          // so they speak of the same record. The invoice takes its request as it was opened.
          const request = board.current(opened)
          return (
            <RequestTrackingModal
              {...{ ...control, request, viewer, steps, reports }}
              isListed={board.lists(request)}
              driver={positionsOf(request).driver}
            />
          )
        }}
      </PiledDialog>
      <PiledDialog of={dialogs} name="invoice">
        {(control, request) => <TransportInvoiceModal {...control} {...{ request }} />}
      </PiledDialog>
    </>
  )
}
