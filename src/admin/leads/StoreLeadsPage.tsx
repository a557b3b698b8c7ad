/*
 * Lists the requests for a store as cards, with a heading and a text for an empty list. One query
 * reads them all; Loaded takes its result and hands the rows to the page, which draws either the
 * empty text or the cards. The page changes nothing on the server.
 */
import { queryOptions, useQuery } from '@tanstack/react-query'
import { formatMoment } from '@/core/format'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import { Card } from '@/ui/Card'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { useRowsInTurn } from '@/ui/lists/useRowsInTurn'
import { SectionHead } from '../shared/SectionHead'
import type { StoreLead } from '../storeRecords'

const leadsQuery = queryOptions({
  queryKey: ['admin-store-leads'],
  // The signal lets the request be aborted when the query is cancelled.
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ requests?: StoreLead[] } | undefined>(
      '/api/admin/store-interest-requests',
      { signal },
    )
    // Unwraps the list here, so that the page works with rows and not with the envelope of the
    // answer.
    return listOf(answer?.requests)
  },
})

/**
 * Optional lines are drawn only if they have text. The free text about the origin appears only
 * beside the origin "otro", so a leftover text next to another origin stays hidden.
 */
function Lead({ lead }: { lead: StoreLead }) {
  const { heard_from: origin, heard_from_other: other, created_at: sentAt } = lead
  return (
    <li className="[contain-intrinsic-height:auto_10.5rem] [content-visibility:auto]">
      <Card className="grid h-full content-start gap-2 wrap-anywhere">
        <div className="flex flex-wrap items-baseline justify-between gap-x-4">
          <h2 className="text-section">{lead.email}</h2>
          {sentAt && (
            <time dateTime={sentAt} className="text-note text-faint">
              {formatMoment(sentAt)}
            </time>
          )}
        </div>
        <p className="text-note text-soft">
          {lead.user_username && <span className="block">Usuario: @{lead.user_username}</span>}
          Origen: <code>{origin}</code>
          {origin === 'otro' && other && ` · ${other}`}
        </p>
        {lead.store_concept && <p>Concepto: {lead.store_concept}</p>}
        {lead.interested_services && <p>Servicios de interés: {lead.interested_services}</p>}
      </Card>
    </li>
  )
}

/**
 * A component of its own because useRowsInTurn is a hook: called in the callback of the page, it
 * would run on some renders and not on others, depending on whether there are rows.
 */
const Leads = ({ leads }: { leads: StoreLead[] }) => (
  <ul aria-label="Solicitudes" className="grid gap-3 lg:grid-cols-2">
    {useRowsInTurn(leads).map((lead) => (
      <Lead key={lead.id} lead={lead} />
    ))}
  </ul>
)

/** People who asked in the market for a store of their own, so that staff can write to them. */
export function StoreLeadsPage() {
  // The whole result is passed to Loaded, not just its data, so that a failure can be shown too.
  const leads = useQuery(leadsQuery)
  return (
    <>
      <SectionHead title="Leads de Tiendas" />
      <Loaded read={leads} failure="Error al cargar leads de tiendas.">
        {(all) =>
          all.length === 0 ? (
            <NoRows>Aún no hay solicitudes de tiendas.</NoRows>
          ) : (
            <Leads leads={all} />
          )
        }
      </Loaded>
    </>
  )
}
