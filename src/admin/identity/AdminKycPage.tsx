/*
 * Shows the queue of identity checks page by page, with the open case beside its documents and the
 * decision on it. usePagedList supplies rows, total and page; CaseDesk handles which case is open
 * and passes it, with a way to close it, to the content below. Once a decision is done, it calls
 * that same close.
 */
import { RefreshCw } from 'lucide-react'
import { formatCount } from '@/core/format'
import { usePagedList } from '@/core/links/usePagedList'
import { Button } from '@/ui/Button'
import { Pager } from '@/ui/lists/Pager'
import { CaseDesk } from '../shared/CaseDesk'
import { SectionHead } from '../shared/SectionHead'
import { actsOn, Decision } from './Decision'
import { Papers } from './Papers'
import { kycQueue, PAGE } from './queries'
import { nameOf, Submission } from './Submission'

/** The identities that wait to be verified. */
export function AdminKycPage() {
  const list = usePagedList('kyc', {
    limit: PAGE,
    // Every 30 seconds, even if the back end asks for fewer calls: staff wait for this queue.
    query: ({ offset }) => ({ ...kycQueue(offset), refetchInterval: 30_000 }),
    // Renames the answer's verifications to the rows that the paged list works with.
    pageOf: ({ verifications, total }) => ({ rows: verifications, total }),
  })
  // actsOn is also what Decision keys its writes with, so desk and decision speak of a case by the
  // same name. The offset handed to Decision must point at the page the case came from: if PAGE
  // were 20, page 3 would give (3 - 1) * 20 = 40. The pager appears only when the total exceeds
  // one page.
  return (
    <CaseDesk
      // Another page of the queue closes the open case.
      key={list.page}
      label="Verificaciones pendientes"
      cases={list.rows}
      actsOn={actsOn}
      failure="Error al cargar verificaciones"
      empty="No hay verificaciones pendientes."
      opens="Ver documentos"
      titleOf={nameOf}
      head={
        <SectionHead
          title="Verificaciones KYC"
          note={list.read.data && `Pendientes: ${formatCount(list.total)}`}
        >
          <Button
            look="quiet"
            size="small"
            icon={<RefreshCw />}
            isBusy={list.read.isRefetching}
            onClick={() => void list.read.refetch()}
          >
            Actualizar
          </Button>
        </SectionHead>
      }
      row={(one) => <Submission of={one} />}
      foot={
        list.total > PAGE && (
          <Pager of={list} range={(first, last, total) => `${first} - ${last} de ${total}`} />
        )
      }
    >
      {(one, close) => (
        <div className="grid gap-5">
          <Papers of={one} />
          <Decision of={one} offset={(list.page - 1) * PAGE} onDone={close} />
        </div>
      )}
    </CaseDesk>
  )
}
