import { sameId } from '@/core/wire'
import { DocumentFormFiller } from '@/documents/DocumentFormFiller'
import type { DocumentTemplate } from '@/documents/records'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import type { ShownProduct } from './useProductDialog'

/** The form of a document that belongs to the open product. */
export function StorefrontDocFormModal({
  shown: { product, documents, typed, form },
  templates,
  onClose,
  onLeave,
  onAnswer,
}: {
  shown: Pick<ShownProduct, 'product' | 'documents' | 'typed' | 'form'>
  templates: readonly DocumentTemplate[]
  onClose: () => void
  /** Gets what the form held as it went: it begins with that next time. */
  onLeave: (typed: ShownProduct['typed']) => void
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
  return (
    <DocumentFormFiller
      isOpen={form.isOpen}
      onClose={onClose}
      template={template}
      initialFieldValues={typed[template.id] ?? answered?.field_values}
      onLeave={(values) => onLeave({ ...typed, [template.id]: values })}
      productName={product.name}
      mode="storefront"
      onComplete={({ fieldValues }) =>
        onAnswer({
          template_id: template.id,
          template_name: template.name ?? '',
          trigger_keyword: template.metadata?.trigger_keyword ?? '',
          field_values: fieldValues,
        })
      }
    />
  )
}
