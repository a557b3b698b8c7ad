/*
 * Lists the user's CVs as cards, from which one can be edited, deleted, applied to an invoice or
 * handed to a waiting store. `CvList` reads the CVs and the one applied to the invoice, and passes
 * each card its row and the shared `apply` action. Moving on to the editor or the store is left to
 * the callbacks of the caller. Edits kept on this device matter too: they decide whether a CV may
 * go straight to the store, and they are dropped with a deleted CV.
 */
import { FileUser, Pencil, Plus, Trash2 } from 'lucide-react'
import { useNavigate } from 'react-router'
import { formatDate } from '@/core/format'
import { sameId, type WireId } from '@/core/wire'
import { stateText } from '@/store/stateText'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { Loaded } from '@/ui/lists/Loaded'
import { useSelectedInvoiceCv } from '../cvQueries'
import { type Cv, personOf } from '../cvRecords'
import { useDeleteCv, useSelectCvForInvoice } from '../cvWrites'
import { readKeptEdits } from './keptEdits'
import { useMyCvs } from './queries'
import { isReadyToSell } from './returnLink'
import { forgetDraft } from './useCvDraft'
import { ViewHeader } from './ViewHeader'

interface Ways {
  onEdit: (cvId: WireId) => void
  /** Hands a CV to the store that asked for one. */
  onReturn: ((cvId: WireId) => void) | null
}

export function CvList({ onNew, ...ways }: Ways & { onNew: () => void }) {
  const navigate = useNavigate()
  const cvs = useMyCvs()
  // Read apart from the list, and a failure isn't shown: until it answers, no card is marked as
  // applied.
  const { data: applied } = useSelectedInvoiceCv()
  // One action for the whole list: while it runs for one CV, the button is disabled on every card,
  // so two choices can't overlap. Deleting is separate for each card.
  const apply = useSelectCvForInvoice()
  return (
    <div className="grid grid-cols-1 gap-5">
      <ViewHeader title="Mis Currículums" onBack={() => void navigate(-1)}>
        <Button size="small" icon={<Plus />} onClick={onNew}>
          Nuevo CV
        </Button>
      </ViewHeader>
      <Loaded read={cvs} failure="No pudimos leer tus currículums">
        {(rows) =>
          rows.length === 0 ? (
            <Card>
              <EmptyState
                icon={<FileUser />}
                title="No tienes currículums creados"
                action={<Button onClick={onNew}>Crear tu primer CV</Button>}
              />
            </Card>
          ) : (
            <ul className="grid grid-cols-1 gap-3 md:grid-cols-2 xl:grid-cols-3">
              {rows.map((cv) => (
                <CvCard
                  key={cv.id}
                  {...{ cv, apply, ...ways }}
                  isApplied={sameId(cv.id, applied?.id)}
                />
              ))}
            </ul>
          )
        }
      </Loaded>
    </div>
  )
}

/**
 * The store button appears only when `onReturn` is given. It returns a complete CV at once and
 * opens the editor for one that still needs work. The CV that is applied to the invoice can't be
 * applied again, but can still be edited or deleted.
 */
function CvCard({
  cv,
  isApplied,
  apply,
  onEdit,
  onReturn,
}: Ways & { cv: Cv; isApplied: boolean; apply: ReturnType<typeof useSelectCvForInvoice> }) {
  const remove = useDeleteCv('Error al eliminar')
  const askAndRemove = async () => {
    // The kept draft goes only after `askAndRun` gives a truthy result. Dropping it earlier would
    // lose unsaved text when the CV isn't deleted after all.
    if (await remove.askAndRun(cv)) forgetDraft(cv.id)
  }
  // A function, so that the kept edits are looked up at the click and not at the last render. A
  // row without `cv_data` and without kept edits passes, because there is nothing here to judge it
  // by. With `cv_data` present, `isReadyToSell` decides.
  const isComplete = () =>
    // With unsaved edits on this device the editor opens first: the store prints only what is
    // saved.
    !readKeptEdits(cv) &&
    // Some lists leave the content out.
    (cv.cv_data === undefined || isReadyToSell(cv.cv_data))
  return (
    <li className="grid grid-cols-1">
      <Card className="grid grid-cols-1 content-between gap-3">
        <div className="flex items-start gap-3">
          <div className="min-w-0 flex-1">
            <h2 className="text-section wrap-anywhere">{cv.name}</h2>
            <p className="font-semibold wrap-anywhere empty:hidden">{personOf(cv)}</p>
            <p className="text-soft">{cv.template_name || 'Sin plantilla'}</p>
            <p className="text-note text-faint">
              Actualizado: {formatDate(cv.updated_at ?? cv.created_at)}
            </p>
          </div>
          <div className="grid justify-items-end gap-1.5">
            <Badge tone={cv.status === 'active' ? 'good' : 'neutral'}>
              {stateText(cv.status, 'draft')}
            </Badge>
            {isApplied && <Badge tone="accent">Aplicado a factura</Badge>}
          </div>
        </div>
        <div className="flex flex-wrap items-center gap-2">
          {onReturn && (
            <Button isWide onClick={() => (isComplete() ? onReturn(cv.id) : onEdit(cv.id))}>
              Seleccionar y Volver a la Tienda
            </Button>
          )}
          <Button look="quiet" size="small" icon={<Pencil />} onClick={() => onEdit(cv.id)}>
            Editar
          </Button>
          <Button
            look="quiet"
            size="small"
            disabled={isApplied || apply.isRunning}
            onClick={() => apply.askAndRun(cv)}
          >
            {isApplied ? 'Aplicado' : 'Usar en factura'}
          </Button>
          <IconButton
            isPlain
            label="Eliminar"
            icon={<Trash2 />}
            className="ml-auto"
            disabled={remove.isRunning}
            onClick={askAndRemove}
          />
        </div>
      </Card>
    </li>
  )
}
