/*
 * Shows the first CV and the first store document of the user in one profile section, and opens
 * both lists in full on request. Two separate queries feed it: `bothReads` joins them for the
 * loading and failure state, while the rows and the count come from each query's own data, so one
 * list can show without the other.
 */
import { FileText } from 'lucide-react'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { lazyPart } from '@/core/screens/lazyPart'
import { useMyActiveCvs, useSelectedInvoiceCv } from '@/documents/cvQueries'
import { useMyGeneratedDocuments } from '@/documents/queries'
import { stateText } from '@/store/stateText'
import { bothReads } from '@/ui/lists/bothReads'
import { ListRow } from '@/ui/lists/List'
import { storeText } from './rowTexts'
import { Summary } from './Summary'

const MyDocumentsModal = lazyPart(() =>
  import('./MyDocumentsModal').then((m) => m.MyDocumentsModal),
)

export function MyDocuments() {
  const cvs = useMyActiveCvs()
  const documents = useMyGeneratedDocuments()
  useRefetchOnNews(documents)
  // Only the id goes on to the dialog, which marks that CV; until it is read, no CV is marked.
  const { data: selected } = useSelectedInvoiceCv()
  const read = bothReads(cvs, documents)
  // Counts what has been read, even if the other list has failed: `read` tells that.
  const count = (cvs.data?.length ?? 0) + (documents.data?.length ?? 0)
  // One row of each list is shown, whatever the count: 3 CVs and 2 documents give a count of 5 and
  // two rows.
  const cv = cvs.data?.[0]
  const paper = documents.data?.[0]

  return (
    <Summary
      icon={<FileText />}
      title="Mis documentos"
      {...{ read, count }}
      failure="Error al cargar documentos"
      empty="Cuando generes currículums o documentos, aparecerán aquí."
      all={(control) => (
        <MyDocumentsModal
          {...control}
          {...{ read, count }}
          cvs={cvs.data}
          documents={documents.data}
          selectedCvId={selected?.id}
        />
      )}
    >
      {cv && (
        <ListRow
          title={cv.name || 'Currículum'}
          note={`${cv.template_name || 'Plantilla'} · ${stateText(cv.status, 'draft')}`}
        />
      )}
      {paper && <ListRow title={paper.template_name || 'Documento'} note={storeText(paper)} />}
    </Summary>
  )
}
