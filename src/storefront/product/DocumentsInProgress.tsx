/*
 * Lists filled-in documents in a card, each under its template's name, else its keyword, else a
 * fixed text. It changes nothing itself: the button only hands the template's id to `onEdit`.
 */
import type { WireId } from '@/core/wire'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'

/** The documents that the buyer has filled in for this product. */
export function DocumentsInProgress({
  documents,
  onEdit,
}: {
  /**
   * An entry without a `template_id` is still listed, but gets no button, as there is no id to
   * pass on. The id is also the key of the row, which expects one entry for each template.
   */
  documents: readonly DocFormEntry[]
  onEdit: (templateId: WireId) => void
}) {
  return (
    <Card role="group" aria-label="Documento en proceso" className="grid gap-2 bg-raised">
      <div>
        <h3 className="font-semibold">Documento en proceso</h3>
        <p className="text-note text-soft">Puedes volver a editarlo antes de pagar.</p>
      </div>
      {documents.map(({ template_id, template_name, trigger_keyword }) => (
        <div key={template_id} className="flex items-center justify-between gap-3">
          <span className="min-w-0 font-semibold text-good wrap-anywhere">
            {template_name || trigger_keyword || 'Documento adjunto'}
          </span>
          {template_id && (
            <Button look="quiet" size="small" onClick={() => onEdit(template_id)}>
              Editar
            </Button>
          )}
        </div>
      ))}
      <p className="text-note text-soft">
        Se procesará al confirmar el pago y luego aparecerá en tu perfil, en la sección de
        documentos.
      </p>
    </Card>
  )
}
