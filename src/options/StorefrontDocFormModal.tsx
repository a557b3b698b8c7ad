import { sameId, type WireId } from '@/core/wire'
import { DocumentFormFiller } from '@/documents/DocumentFormFiller'
import type { DocumentTemplate } from '@/documents/records'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import type { Product } from '@/store/records'

/** A product with the answers to its forms so far. */
export interface AnsweredProduct {
  product: Product
  documents: DocFormEntry[]
  /** The fields of forms that were closed without confirming, by their template. */
  typed: Record<WireId, DocFormEntry['field_values']>
  /** The template whose form is open. It is kept while the form fades out. */
  form: { isOpen: boolean; templateId: WireId | null }
}

/** The form for a document of the open product. */
export function StorefrontDocFormModal({
  shown: { product, documents, typed, form },
  templates,
  onClose,
  onLeave,
  keptAs,
  onAnswer,
}: {
  shown: AnsweredProduct
  templates: readonly DocumentTemplate[]
  onClose: () => void
  /** Gets the fields of a form that is left, to restore them the next time. Without it, leaving asks first. */
  onLeave?: (typed: AnsweredProduct['typed']) => void
  keptAs?: string
  onAnswer: (entry: DocFormEntry) => void
}) {
  const answered = documents.find(({ template_id }) => sameId(template_id, form.templateId))
  const template: DocumentTemplate | undefined =
    templates.find(({ id }) => sameId(id, form.templateId)) ??
    // If the store has withdrawn the template, its answers can still be read.
    (answered && {
      id: answered.template_id,
      name: answered.template_name,
      metadata: { trigger_keyword: answered.trigger_keyword },
    })
  if (!template) return null
  const keep =
    onLeave &&
    ((values: DocFormEntry['field_values']) => onLeave({ ...typed, [template.id]: values }))
  return (
    <DocumentFormFiller
      isOpen={form.isOpen}
      onClose={onClose}
      template={template}
      initialFieldValues={typed[template.id] ?? answered?.field_values}
      onLeave={keep}
      keptAs={keptAs}
      productName={product.name}
      mode="storefront"
      onComplete={({ fieldValues }) => {
        // Stored first, as the form still shows the confirmed fields while it fades out.
        keep?.(fieldValues)
        onAnswer({
          template_id: template.id,
          template_name: template.name ?? '',
          trigger_keyword: template.metadata?.trigger_keyword ?? '',
          field_values: fieldValues,
        })
      }}
    />
  )
}
