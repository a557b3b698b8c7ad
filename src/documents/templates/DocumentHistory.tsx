/*
 * Lists the documents generated for a store as a table, with a button that asks for earlier ones.
 * The limit in state drives the read: raising it makes the query hook ask for a longer list, not
 * for a separate next page. The same query result goes to the table and to the button. File
 * addresses pass through resolveDocumentUrl before they become links.
 */
import { useState } from 'react'
import { capitalized, formatMoment } from '@/core/format'
import type { WireId } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import { Section } from '@/ui/Card'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { type GeneratedDocument, writtenIn } from '../records'
import { resolveDocumentUrl } from '../resolveDocumentUrl'
import { useStoreGeneratedDocuments } from './queries'

/**
 * Both the first limit and the step of each press: 50, then 100, then 150.
 */
const AT_ONCE = 50
const TONES = { pending: 'neutral', completed: 'good', failed: 'bad' } as const

/**
 * The cells name PdfLink, which is declared further down. That works because a cell runs on
 * rendering, when the whole module has been evaluated.
 */
const COLUMNS: Column<GeneratedDocument>[] = [
  { title: 'Fecha', cell: ({ created_at }) => formatMoment(created_at) || '—' },
  {
    title: 'Plantilla',
    cell: (paper) => (
      <>
        {paper.template_name || '—'}
        <div className="text-note wrap-anywhere text-soft empty:hidden">{writtenIn(paper)}</div>
      </>
    ),
  },
  {
    title: 'Cliente',
    cell: ({ customer_name, customer_email }) => (
      <>
        {customer_name || '—'}
        {customer_email && (
          <div className="text-note wrap-anywhere text-soft">{customer_email}</div>
        )}
      </>
    ),
  },
  {
    title: 'Estado',
    isMain: true,
    cell: (paper) => {
      // A missing status counts as pending, so TONES has a tone for it.
      const status = paper.status || 'pending'
      return <Badge tone={TONES[status]}>{capitalized(status)}</Badge>
    },
  },
  { title: 'Acciones', cell: ({ pdf_url }) => <PdfLink href={resolveDocumentUrl(pdf_url)} /> },
]

/**
 * An empty address resolves to undefined, which shows as plain text instead of a dead link.
 */
const PdfLink = ({ href }: { href: string | undefined }) =>
  href ? (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      className="font-semibold text-accent hover:underline"
    >
      Ver PDF
    </a>
  ) : (
    <span className="text-faint">Sin archivo</span>
  )

export function DocumentHistory({ storeId }: { storeId: WireId }) {
  const [limit, setLimit] = useState(AT_ONCE)
  const documents = useStoreGeneratedDocuments(storeId, { limit })
  return (
    <Section title="Historial de documentos generados">
      <DataTable
        label="Documentos generados"
        read={documents}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        failure="No pudimos leer el historial"
        empty="Aún no se han generado documentos para esta tienda."
      />
      <EarlierButton read={documents} limit={limit} onPress={() => setLimit(limit + AT_ONCE)} />
    </Section>
  )
}
