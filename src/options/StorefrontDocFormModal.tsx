import { sameId, type WireId } from '@/core/wire'
import { DocumentFormFiller } from '@/documents/DocumentFormFiller'
import type { DocumentTemplate } from '@/documents/records'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import type { Product } from '@/store/records'

/** A product with the answers that its forms have so far. */
export interface AnsweredProduct {
  product: Product
  documents: DocFormEntry[]
  /** What was typed into forms that were left, by their templates. */
  typed: Record<WireId, DocFormEntry['field_values']>
  /** The template whose form lies over the product; it stays known while the form leaves. */
  form: { isOpen: boolean; templateId: WireId | null }
}

/** The form of a document that belongs to the open product. */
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
  /** Gets what the form held as it went: it begins with that next time. Without it, leaving asks first. */
  onLeave?: (typed: AnsweredProduct['typed']) => void
  keptAs?: string
  onAnswer: (entry: DocFormEntry) => void
}) {
  const answered = documents.find(({ template_id }) => sameId(template_id, form.templateId))
  const template: DocumentTemplate | undefined =
    templates.find(({ id }) => sameId(id, form.templateId)) ??
    // The store took the template back: its answers can still be looked at.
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
        // The form is in sight for a moment longer, and shows what was confirmed.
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
