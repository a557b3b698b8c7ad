/*
 * Puts together the screen on which a store's document templates are managed: the list, a warning
 * about products whose keyword no template has, the history and the dialogs. The rows don't render
 * dialogs themselves. They open them by name in a shared pile, and each PiledDialog turns the
 * value opened under its name into the props of a dialog. The templates and the shop's products
 * come from two separate reads, and the warning needs both.
 */
import { FileText, Plus } from 'lucide-react'
import { useState } from 'react'
import { openWindow } from '@/core/links/openWindow'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { WireId } from '@/core/wire'
import { useStoreBySlug } from '@/store/storeBySlug'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { LoadedList } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import type { DocumentFormResult } from '../form/useAnswers'
import { useStoreDocumentTemplates } from '../queries'
import { resolveDocumentUrl } from '../resolveDocumentUrl'
import { DocumentHistory } from './DocumentHistory'
import { lostKeywordOf } from './lostKeyword'
import { type TemplateDialogs, TemplateRow } from './TemplateRow'

/**
 * import() gives a whole module, so then picks out the one component that lazyPart needs. A static
 * import of the same module would load its code together with this screen.
 */
const DocumentFormFiller = lazyPart(() =>
  import('../DocumentFormFiller').then((m) => m.DocumentFormFiller),
)
const DocumentFieldEditorModal = lazyPart(() =>
  import('./DocumentFieldEditorModal').then((m) => m.DocumentFieldEditorModal),
)
const DocumentTemplateEditorModal = lazyPart(() =>
  import('./DocumentTemplateEditorModal').then((m) => m.DocumentTemplateEditorModal),
)

/**
 * When no link comes out of pdfUrl, the message points to the history, which stands below the list
 * on the same screen.
 */
function showTrial({ pdfUrl }: DocumentFormResult) {
  const href = resolveDocumentUrl(pdfUrl)
  if (href) openWindow(href, 'Tu PDF está listo')
  else toast('Documento generado. Revisa el historial para abrir el PDF.')
}

export function DocumentTemplateManager({ storeId, slug }: { storeId: WireId; slug: string }) {
  const templates = useStoreDocumentTemplates(storeId)
  const { data: shop } = useStoreBySlug(slug)
  // Until both reads have data there are no products to check, or each keyword would look lost
  // while the templates load. A list without templates still counts as data and is checked. In
  // flatMap a string adds one entry and [] adds none: a product "Carta" with the lost keyword
  // reffam gives «Carta» (#reffam).
  const lost = (templates.data && shop ? shop.products : []).flatMap((product) => {
    const keyword = lostKeywordOf(product, templates.data!)
    return keyword ? `«${product.name}» (#${keyword})` : []
  })
  const dialogs = useDialogPile<TemplateDialogs>()
  // One id serves the whole list, so at most one row is open: with row 1 open, pressing row 2
  // closes row 1, and pressing row 2 again sets null.
  const [openId, setOpenId] = useState<WireId | null>(null)
  // An object without a template makes the editor start a new one.
  const create = () => dialogs.open('editor', {})
  return (
    <>
      <section className="grid gap-3">
        <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
          <div>
            <h3 className="text-section">Plantillas de Documentos</h3>
            <p className="text-note text-soft">
              Configura documentos que tus clientes pueden llenar automáticamente
            </p>
          </div>
          <Button size="small" icon={<Plus />} onClick={create}>
            Nueva plantilla
          </Button>
        </div>
        {lost.length > 0 && (
          <Notice tone="warning" title="Se venden sin formulario">
            Ninguna plantilla tiene la palabra clave que piden: {lost.join(', ')}.
          </Notice>
        )}
        <LoadedList
          label="Plantillas"
          read={templates}
          failure="No pudimos leer las plantillas"
          empty={
            <Card>
              <EmptyState
                icon={<FileText />}
                title="No hay plantillas configuradas"
                action={
                  <Button look="plain" onClick={create}>
                    Crear tu primera plantilla
                  </Button>
                }
              />
            </Card>
          }
        >
          {(template) => (
            <TemplateRow
              key={template.id}
              {...{ template, dialogs }}
              isOpen={template.id === openId}
              onToggle={() => setOpenId(template.id === openId ? null : template.id)}
            />
          )}
        </LoadedList>
      </section>
      <DocumentHistory storeId={storeId} />

      <PiledDialog of={dialogs} name="editor">
        {(control, { template }) => (
          <DocumentTemplateEditorModal {...control} {...{ storeId, template }} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="question">
        {(control, field) => <DocumentFieldEditorModal {...control} {...{ storeId, field }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="trial">
        {(control, template) => (
          <DocumentFormFiller
            {...control}
            template={template}
            productName={template.name}
            onComplete={showTrial}
          />
        )}
      </PiledDialog>
    </>
  )
}
