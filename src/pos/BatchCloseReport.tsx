/*
 * Lists a store's closed cash sessions, shows the picked one beside them and saves it as a PDF.
 * The address is the shared state: the slug picks the store, the session id picks the detail, and
 * the list's page sets how many sessions are asked for. Pressing a row only navigates; the new
 * session id then makes the detail query read. The store has to load first, as both queries and
 * the PDF need its id.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowLeft, FileDown, RefreshCw } from 'lucide-react'
import { useLocation, useNavigate, useParams } from 'react-router'
import { formatDate, formatMoment, formatTime, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useListAddress } from '@/core/links/useListAddress'
import { sameId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { cashBox } from '@/store/money/cashQueries'
import type { Store } from '@/store/records'
import { useStoreBySlug } from '@/store/storeBySlug'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { ListRow } from '@/ui/lists/List'
import { Loaded, LoadedList, NoRows, partOf } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { WorkHeader } from '@/ui/WorkHeader'
import { ClosingDetail } from './batchClose/ClosingDetail'
import { CLOSINGS_AT_ONCE, closingQueries } from './cashbox/closingQueries'

const LOADING = <NoRows>Cargando cierres...</NoRows>

/** A store's closed cash sessions, with the one that the address names beside them. */
export function BatchCloseReport() {
  // The address may come without a session id. The list then stands with nothing picked, and the
  // detail query stays disabled.
  const { slug = '', sessionId } = useParams()
  return (
    <Loaded read={useStoreBySlug(slug)} failure="Tienda no disponible" skeleton={LOADING}>
      {({ store }) => <Closings key={store.id} {...{ store, slug, sessionId }} />}
    </Loaded>
  )
}

/**
 * Mounted with the store's id as its key, so a change of store starts this part anew instead of
 * carrying over a running PDF or the previous store's rows.
 */
function Closings({ store, slug, sessionId }: { store: Store; slug: string; sessionId?: string }) {
  const navigate = useNavigate()
  // The address holds the list's page, so it stays the same while one closing after the other is opened.
  const { page, setPage } = useListAddress('closings')
  const { search } = useLocation()
  // The limit grows with the page, while the offset stays at zero: page 3 asks for the latest 300
  // sessions in one read. Rows already shown therefore stay in the list, with the earlier ones
  // below them.
  const limit = page * CLOSINGS_AT_ONCE
  const sessions = useQuery(closingQueries.list(store.id, limit))
  // The read also brings a session that is still open, which is dropped only here. With 100
  // sessions read and one of them open, the list and its badge count 99. The limit counts both
  // kinds, so EarlierButton gets the unfiltered read.
  const closings = partOf(sessions, (all) => all.filter(({ status }) => status === 'closed'))
  const detail = useQuery(closingQueries.detail(store.id, sessionId))
  // Undefined while the detail loads, without a picked closing, and when the read found none. The
  // line of dates then shows a dash.
  const shown = detail.data?.session

  // A refetch runs even on a disabled query, so the detail is skipped by hand when no session is
  // named; otherwise it would ask for a closing without an id.
  const refresh = async () => {
    const reads = await Promise.all([sessions.refetch(), sessionId ? detail.refetch() : null])
    // A refetch resolves even when its read fails, so failures are looked up in the results and
    // not caught. One failure is enough to hold back the toast, and the null of a skipped detail
    // doesn't count as one.
    if (!reads.some((read) => read?.isError)) toast.success('Actualizado')
  }
  // The session's id is part of the file name, so the PDFs of two closings don't share one: a
  // store named Centro and session 42 give cierre-lote-Centro-42.pdf. The slug stands in for a
  // store without a name.
  const saving = useWrite({
    send: (id: string) =>
      cashBox.savePdf(store.id, id, `cierre-lote-${store.name || slug}-${id}.pdf`),
    refreshes: { nothingBecause: 'it only saves a file' },
    failure: 'No se pudo generar el PDF',
  })
  const choose = (id: string) => {
    // The query string is passed on by hand, as navigating to a pathname alone would drop it and
    // whatever the list keeps there.
    void navigate({ pathname: paths.batchCloseSession(slug, id), search })
    // On a narrow screen the detail moves above the list once a closing is picked. Without the
    // scroll, someone who pressed a row far down wouldn't see it appear.
    window.scrollTo(0, 0)
  }

  return (
    <>
      <WorkHeader
        title="Informe de cierre de lote"
        note={store.name}
        start={
          <IconButton
            label="Volver"
            icon={<ArrowLeft />}
            onClick={() => void navigate(paths.dashboard(slug))}
          />
        }
      >
        <Button
          look="quiet"
          size="small"
          icon={<RefreshCw />}
          isBusy={closings.isFetching || detail.isFetching}
          onClick={() => void refresh()}
        >
          Actualizar
        </Button>
        <span title={sessionId ? undefined : 'Selecciona un cierre para generar el PDF'}>
          <Button
            size="small"
            icon={<FileDown />}
            disabled={!sessionId || detail.isLoading}
            isBusy={saving.isRunning}
            onClick={() => void saving.run(sessionId!)}
          >
            Generar PDF
          </Button>
        </span>
      </WorkHeader>
      <div className="grid items-start gap-6 md:grid-cols-[minmax(0,20rem)_minmax(0,1fr)]">
        <Section
          title="Cierres registrados"
          action={closings.data && <Badge>{closings.data.length}</Badge>}
        >
          <LoadedList
            label="Cierres registrados"
            read={closings}
            failure="No se pudieron cargar los cierres."
            skeleton={LOADING}
            empty="Aún no hay cierres de lote."
          >
            {({ id, opened_at, closed_at, closing_totals }) => (
              <ListRow
                key={id}
                title={formatDate(opened_at) || 'Cierre'}
                note={`${formatTime(opened_at) || '--'} → ${formatTime(closed_at) || '--'}`}
                end={formatUsd(closing_totals?.usdt)}
                endNote="Ventas USD"
                isSelected={sameId(id, sessionId)}
                onPress={() => choose(id)}
              />
            )}
          </LoadedList>
          <EarlierButton read={sessions} limit={limit} onPress={() => setPage(page + 1)} />
        </Section>
        <Section
          title="Detalle del cierre"
          className={cx('md:sticky md:top-20', sessionId && 'max-md:order-first')}
        >
          <p className="-mt-3 text-soft">
            {shown ? `${formatMoment(shown.opened_at)} → ${formatMoment(shown.closed_at)}` : '—'}
          </p>
          {sessionId ? (
            <Loaded
              read={detail}
              failure="No se pudo cargar el cierre."
              skeleton={<NoRows>Cargando detalle...</NoRows>}
            >
              {(closing) =>
                closing ? (
                  <ClosingDetail storeId={store.id} closing={closing} />
                ) : (
                  <NoRows>No se encontró el cierre seleccionado.</NoRows>
                )
              }
            </Loaded>
          ) : (
            <NoRows>Selecciona un cierre de la lista para ver el detalle.</NoRows>
          )}
        </Section>
      </div>
      <p className="mt-6 text-note text-faint">
        Este informe lista los cierres (sesiones cerradas) de la caja. Puedes abrir cada cierre y
        generar un PDF.
      </p>
    </>
  )
}
