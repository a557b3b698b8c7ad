/*
 * Shows the user's CVs and store documents in one dialog, as two titled groups with the actions
 * for each entry. The data is read by the caller; the joined `read` only drives the loading,
 * failure and empty texts, while the groups use the two lists directly. Both kinds of entry share
 * one row layout and one PDF link. Choosing and deleting a CV start in its row, through hooks that
 * ask before they run.
 */
import { FileText } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { formatDate } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { type Cv, personOf } from '@/documents/cvRecords'
import { useDeleteCv, useSelectCvForInvoice } from '@/documents/cvWrites'
import { type GeneratedDocument, writtenIn } from '@/documents/records'
import { resolveDocumentUrl } from '@/documents/resolveDocumentUrl'
import { stateText } from '@/store/stateText'
import { Badge } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { List } from '@/ui/lists/List'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { Sentence } from '../page/ProfileSection'
import { GroupTitle, ProfileSheetModal, TabLink } from './ProfileSheetModal'
import { storeText } from './rowTexts'

interface Props extends DialogControl {
  /** The reads of both lists together. */
  read: Read<unknown>
  /**
   * The lengths of both lists added up, so it is also 0 while neither has been read.
   */
  count: number
  /**
   * Undefined until this list has been read; its group is left out till then.
   */
  cvs: Cv[] | undefined
  documents: GeneratedDocument[] | undefined
  selectedCvId: WireId | undefined
}

const EMPTY =
  'Cuando generes currículums desde una papelería o el Generador de CV, aparecerán aquí.'

/**
 * A count of 0 becomes undefined, which leaves the badge out of the title. The groups stand
 * outside `Loaded`, so a list that has arrived is shown even while the other one is loading or has
 * failed.
 */
export const MyDocumentsModal = ({
  read,
  count,
  cvs,
  documents,
  selectedCvId,
  ...control
}: Props) => (
  <ProfileSheetModal
    {...control}
    icon={<FileText />}
    title="Mis documentos"
    count={count || undefined}
  >
    <Loaded
      read={read}
      skeleton={<Sentence>Cargando documentos...</Sentence>}
      failure="Error al cargar tus documentos."
    >
      {() => count === 0 && <Sentence>{EMPTY}</Sentence>}
    </Loaded>
    <Group title="Currículums">
      {cvs?.map((cv) => (
        <CvRow key={cv.id} cv={cv} isSelected={sameId(cv.id, selectedCvId)} />
      ))}
    </Group>
    <Group title="Documentos de papelería">
      {documents?.map((paper) => (
        <DocumentRow key={paper.id} paper={paper} />
      ))}
    </Group>
  </ProfileSheetModal>
)

/**
 * Takes the mapped rows themselves as children: undefined for a list not read yet and an empty
 * array both render nothing, so no title stands above an empty group.
 */
const Group = ({ title, children }: { title: string; children: ReactNode[] | undefined }) =>
  children?.length ? (
    <>
      <GroupTitle>{title}</GroupTitle>
      <List label={title}>{children}</List>
    </>
  ) : null

/**
 * Falsy facts are dropped before joining, so that no separator is left over: an empty name
 * followed by "Plantilla" and a date gives "Plantilla · 05/01/2099".
 */
const Row = (row: {
  title: string
  badge?: ReactNode
  facts: (WireId | null | undefined)[]
  children: ReactNode
}) => (
  <li className="px-4 py-3">
    <div className="flex flex-wrap items-center justify-between gap-x-2 font-semibold wrap-anywhere">
      {row.title}
      {row.badge}
    </div>
    <p className="text-note text-soft">{row.facts.filter(Boolean).join(' · ')}</p>
    <div className="mt-2.5 flex flex-wrap items-center gap-2">{row.children}</div>
  </li>
)

/**
 * Without an address that `resolveDocumentUrl` can turn into a link, a note takes the link's
 * place, so the row doesn't offer a dead button.
 */
function PdfLink({ url, children }: { url: string | null | undefined; children: string }) {
  const href = resolveDocumentUrl(url)
  if (!href) return <span className="text-note text-faint max-sm:basis-full">Aún sin PDF</span>
  // Browsers ignore `download` for another origin; such a PDF may simply open in the new tab.
  return (
    <TabLink download href={href}>
      {children}
    </TabLink>
  )
}

/**
 * A component of its own because each row needs hooks, and those can't be called inside the `map`
 * of the dialog.
 */
function CvRow({ cv, isSelected }: { cv: Cv; isSelected: boolean }) {
  const select = useSelectCvForInvoice()
  const remove = useDeleteCv()
  // The latest event counts: generation, else the last change, else creation. `||` also passes
  // over an empty string, which `??` would keep.
  const date = formatDate(cv.last_generated_at || cv.updated_at || cv.created_at)
  // The CV already used for invoices keeps its button, disabled and relabelled "Aplicado", so
  // choosing it again does nothing.
  return (
    <Row
      title={cv.name || 'Currículum'}
      badge={isSelected && <Badge tone="good">Aplicado a factura</Badge>}
      facts={[personOf(cv), cv.template_name || 'Plantilla', stateText(cv.status, 'draft'), date]}
    >
      <PdfLink url={cv.pdf_url}>Ver PDF</PdfLink>
      <Link to={paths.cvBuilder} className={buttonClass({ look: 'quiet', size: 'small' })}>
        Editar
      </Link>
      <Button
        look="quiet"
        size="small"
        disabled={isSelected}
        isBusy={select.isRunning}
        onClick={() => select.askAndRun(cv)}
      >
        {isSelected ? 'Aplicado' : 'Usar en factura'}
      </Button>
      <Button
        look="danger"
        size="small"
        isBusy={remove.isRunning}
        onClick={() => void remove.askAndRun(cv)}
      >
        Eliminar
      </Button>
    </Row>
  )
}

function DocumentRow({ paper }: { paper: GeneratedDocument }) {
  // The invoice number alone is enough for the text "Factura #…"; the link also needs the store's
  // slug, as the path is built from both.
  const { store_slug, order_invoice_number: invoice } = paper
  const date = formatDate(paper.completed_at || paper.created_at)
  return (
    <Row
      title={paper.template_name || 'Documento'}
      facts={[writtenIn(paper), storeText(paper), invoice && `Factura #${invoice}`, date]}
    >
      <PdfLink url={paper.pdf_url}>Descargar PDF</PdfLink>
      {store_slug && invoice ? (
        <TabLink href={paths.invoice(store_slug, invoice)}>Ver factura</TabLink>
      ) : null}
    </Row>
  )
}
