import { useEffect, useEffectEvent, useRef } from 'react'
import { useParams, useSearchParams } from 'react-router'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { onePressOf } from '@/options/whatIsMissing'
import { chosenLines } from '@/store/products/modifierSelection'
import type { Product } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { toast } from '@/ui/overlays/toast'
import { forgetChosen, readChosen } from '../product/entered'
import type { AddToCart } from '../ProductModal'
import { type ProductDialog, useProductDialog } from '../useProductDialog'
import { forgetChoice, keepChoice, takeChoice } from './keptChoice'

const CV_RETURN = [
  'cv_callback',
  'cv_id',
  'product_id',
  'modifier_id',
  'modifier_group',
  'from_store',
]

/** The product dialog, tied to the address: links open it, and it outlasts a reload. */
export function useLinkedProduct(
  products: readonly Product[],
  addToCart: AddToCart,
  /** Whether the products are current: no read is under way, and the last one hasn't failed. */
  areOfNow: boolean,
): ProductDialog {
  const { slug = '' } = useParams()
  const { user } = useAuth()
  const [params, setParams] = useSearchParams()
  const dialog = useProductDialog()
  const takenCv = useRef<string>(undefined)
  const linkedId = params.get('product')?.trim() || params.get('trip')?.trim()
  // The id that the catalogue was last read for.
  const soughtId = useRef(linkedId)

  const change = (removed: string[], product?: Product) => {
    // Taken from the address itself: an earlier change may not have been rendered yet.
    const { search } = window.location
    const next = new URLSearchParams(search)
    // `open` is removed, too: it opens a dialog of the frame again with each change.
    for (const name of [...removed, 'open']) next.delete(name)
    if (product) next.set('product', String(product.id))
    if (String(next) !== String(new URLSearchParams(search))) setParams(next, { replace: true })
  }
  const open = (product: Product, quantity?: number) => {
    dialog.open(product, quantity)
    change(['trip'], product)
  }

  const find = (name: string) => {
    const id = params.get(name)?.trim()
    return id ? products.find((product) => sameId(product.id, id)) : undefined
  }

  /** Adds a product with a CV for one of its options, after the CV builder has led back here. */
  const takeCv = (cvId: string, product: Product) => {
    if (!user || takenCv.current === cvId) return
    takenCv.current = cvId
    const option = product.modifiers?.find(({ id }) => sameId(id, params.get('modifier_id')))
    const { options, asked } = onePressOf(product)
    // The other options, as they were chosen before the way to the CV builder.
    const { modifiers } = { ...takeChoice(product), ...readChosen(product) }
    forgetChosen()
    const chosen = (modifiers && chosenLines(product, modifiers, 1)[0]?.modifiers) ?? options
    const others = chosen.filter(({ group_name }) => group_name !== option?.group_name)
    addToCart({
      product,
      modifiers: !option || chosen.includes(option) ? chosen : [...others, option],
      extra: { cv_builder_id: cvId },
      notice: 'Currículum listo para compra',
    })
    // With a new CV, the dialog doesn't open: it would ask for another one.
    if (!asked) dialog.open(product)
    change(CV_RETURN)
  }

  const follow = useEffectEvent(() => {
    const linked = find('product') ?? find('trip')
    const visited = find('product_id')
    const cvId = params.get('cv_callback') === 'true' && params.get('cv_id')
    if (visited && cvId) takeCv(cvId, visited)
    else if (visited) {
      dialog.open(visited)
      change(['product_id'])
    } else if (linked && !sameId(linked.id, dialog.product?.id)) {
      open(linked)
      const choice = takeChoice(linked)
      // After signing in, the answers that came along count, not older text in this tab.
      dialog.change(user && choice.documents?.length ? { ...choice, typed: {} } : choice)
    } else if (!linked && soughtId.current !== linkedId) {
      // An unknown product may be new, such as one that the store has just made for this buyer:
      // the catalogue is read once more.
      soughtId.current = linkedId
      if (linkedId) readAgain([catalogueOf(slug)])
    } else if (!linked && linkedId && areOfNow) {
      // A link outlasts its product, so its reader is told.
      toast('Ese producto ya no se ofrece aquí.')
      change(['product', 'trip'])
    }
  })
  useEffect(() => follow(), [params, products, user, areOfNow])

  const visitorsChoice = !user && dialog.product ? dialog.shown : null
  useEffect(() => {
    if (visitorsChoice) keepChoice(visitorsChoice)
  }, [visitorsChoice])

  const close = () => {
    forgetChoice()
    dialog.close()
    change(['product', 'trip'])
  }
  return { ...dialog, open, close }
}
