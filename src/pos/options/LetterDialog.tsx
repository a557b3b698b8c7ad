import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { StorefrontDocFormModal } from '@/options/StorefrontDocFormModal'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import type { Counter } from '../sale/sale'
import { useTillTemplates } from './tillTemplates'

/** The answers of a line on the counter. They can be corrected before they are paid and printed. */
export function LetterDialog({
  storeId,
  counter,
  letter,
  onClose,
  isOpen,
}: DialogControl & { storeId: WireId; counter: Counter; letter: DocFormEntry }) {
  const { templates } = useTillTemplates(storeId)
  // The line is found by its answers: at a new price it becomes another object.
  const holdsIt = ({ doc_forms }: { doc_forms?: DocFormEntry[] }) => doc_forms?.includes(letter)
  const [{ product, keptAs }] = useState(() => {
    const { cart, saleKey } = counter.sale()
    const line = cart.findIndex(holdsIt)
    // The name includes the line's place: papers for three children are three lines with the same letter.
    return { product: cart[line], keptAs: `letter:${saleKey}:${line}:${letter.template_id}` }
  })
  const answer = (entry: DocFormEntry) =>
    counter.change(({ cart }) => ({
      cart: cart.map((line) =>
        holdsIt(line)
          ? { ...line, doc_forms: line.doc_forms!.map((one) => (one === letter ? entry : one)) }
          : line,
      ),
    }))
  return (
    <StorefrontDocFormModal
      {...{ templates, onClose, keptAs }}
      shown={{
        product: { id: '', name: '', ...product },
        documents: [letter],
        typed: {},
        form: { isOpen, templateId: letter.template_id },
      }}
      onAnswer={answer}
    />
  )
}
