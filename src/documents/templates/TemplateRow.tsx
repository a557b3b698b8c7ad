/*
 * Shows one template as a row that unfolds into its details. The parent owns which row is open;
 * the row reports a press and shows what it is told. Editing a template, editing a question and
 * trying the form open dialogs in the pile that the parent passes down. Refreshing the questions
 * and deleting the template run their writes from the row itself, each with its own busy state.
 */
import { ChevronDown, ExternalLink, Eye, Pencil, RefreshCw, Trash2 } from 'lucide-react'
import { countOf, formatUsd } from '@/core/format'
import { safeHref } from '@/core/links/sitePaths'
import { positive } from '@/core/numbers'
import type { DialogPile } from '@/core/screens/dialogPile'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import type { DocumentTemplate, DocumentTemplateField } from '../records'
import { bareKeyword, FIELD_TYPES } from './drafts'
import { useDeleteDocumentTemplate, useRefreshDocumentTemplateFields } from './queries'

/**
 * The dialogs of the pile by name, each with the value that opens it. The editor takes an object
 * with an optional template, since it also makes new ones; the other two need a value that exists.
 */
export interface TemplateDialogs {
  editor: { template?: DocumentTemplate }
  question: DocumentTemplateField
  trial: DocumentTemplate
}

interface RowProps {
  template: DocumentTemplate
  isOpen: boolean
  onToggle: () => void
  dialogs: DialogPile<TemplateDialogs>
}

/**
 * A missing list of questions counts as 0, and a missing source type reads as HTML. The price
 * shows only when it passes positive, so a free template has no price badge.
 */
export function TemplateRow({ template, isOpen, onToggle, dialogs }: RowProps) {
  const { name, is_active, source_type, price_usdt, fields } = template
  // The badge writes its own #, so the keyword has to come without one. An empty result shows no
  // badge.
  const keyword = bareKeyword(template.metadata?.trigger_keyword)
  return (
    <li>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="flex w-full items-center gap-3 px-4 py-3 text-left"
      >
        <span
          className={cx('size-2.5 shrink-0 rounded-full', is_active ? 'bg-good' : 'bg-faint')}
        />
        <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2 gap-y-1">
          <span className="grow basis-48">
            <span className="block font-semibold wrap-anywhere">{name}</span>
            <span className="text-note text-soft">
              {countOf(fields?.length ?? 0, 'campo')} ·{' '}
              {source_type === 'google_docs' ? 'Google Docs' : 'HTML'}
            </span>
          </span>
          {keyword && <Badge tone="accent">#{keyword}</Badge>}
          {positive(price_usdt) && <Badge tone="good">+{formatUsd(price_usdt)}</Badge>}
        </span>
        <ChevronDown className={cx('size-5 shrink-0 text-faint', isOpen && 'rotate-180')} />
      </button>
      {/* Hidden, but still there: a button in here may have a write under way. */}
      <div hidden={!isOpen}>
        <Details {...{ template, dialogs }} />
      </div>
    </li>
  )
}

/**
 * The hooks are called here, once for each row and not once for the list. Details stays mounted
 * while its row is closed, so folding a row doesn't drop the state of a write.
 */
function Details({ template, dialogs }: Pick<RowProps, 'template' | 'dialogs'>) {
  const refresh = useRefreshDocumentTemplateFields()
  // run is reached only after window.confirm gives true; a cancelled question stops at &&. It
  // takes the whole template, where the refresh takes just the id.
  const remove = useDeleteDocumentTemplate()
  const { id, description } = template
  const fields = template.fields ?? []
  // The stored address goes into the link only by way of safeHref. When that gives nothing, the
  // link is left out.
  const source = safeHref(template.source_url)
  // as const keeps 'quiet' and 'small' as literal types, which would widen to string in a plain
  // object and then no longer name one look and one size.
  const quiet = { look: 'quiet', size: 'small' } as const
  return (
    <div className="grid gap-3 px-4 pb-4">
      {description && <p className="wrap-anywhere text-soft">{description}</p>}
      {source && (
        <a
          href={source}
          target="_blank"
          rel="noopener noreferrer"
          className="flex items-center gap-1.5 justify-self-start font-semibold text-accent hover:underline"
        >
          <ExternalLink className="size-4" />
          Ver documento fuente
        </a>
      )}
      {fields.length > 0 && (
        <>
          <h4 className="text-note font-medium text-soft">Campos detectados</h4>
          <ul className="grid grid-cols-[repeat(auto-fill,minmax(14rem,1fr))] gap-2">
            {fields.map((field) => (
              <QuestionTile
                key={field.id}
                field={field}
                onEdit={() => dialogs.open('question', field)}
              />
            ))}
          </ul>
        </>
      )}
      <div className="flex flex-wrap gap-2">
        <Button {...quiet} icon={<Pencil />} onClick={() => dialogs.open('editor', { template })}>
          Editar
        </Button>
        <Button {...quiet} icon={<Eye />} onClick={() => dialogs.open('trial', template)}>
          Ver formulario
        </Button>
        <Button
          {...quiet}
          icon={<RefreshCw />}
          isBusy={refresh.isRunning}
          onClick={() => refresh.run(id)}
        >
          Refrescar campos
        </Button>
        <Button
          look="danger"
          size="small"
          icon={<Trash2 />}
          isBusy={remove.isRunning}
          onClick={() =>
            window.confirm('¿Estás seguro de eliminar esta plantilla?') && remove.run(template)
          }
        >
          Eliminar
        </Button>
      </div>
    </div>
  )
}

/**
 * A type that FIELD_TYPES doesn't list is shown by its raw name, and a missing type leaves that
 * line empty.
 */
const QuestionTile = ({ field, onEdit }: { field: DocumentTemplateField; onEdit: () => void }) => (
  <li className="flex items-center gap-2 rounded-field bg-raised py-1 pr-1 pl-3">
    <div className="min-w-0 flex-1">
      <div className="wrap-anywhere">
        {field.label} {field.is_required && <span className="text-bad">*</span>}
      </div>
      <div className="text-note text-faint">
        {FIELD_TYPES.find(({ value }) => value === field.field_type)?.label ?? field.field_type}
      </div>
    </div>
    <IconButton isPlain label="Editar pregunta" icon={<Pencil />} onClick={onEdit} />
  </li>
)
