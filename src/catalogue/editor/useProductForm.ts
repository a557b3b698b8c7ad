import { useQuery } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { like, type Shape, typedInto } from '@/core/kept'
import { decimalOf } from '@/core/typedNumbers'
import { sameId, type WireId } from '@/core/wire'
import { fieldsWhere, isSame, useForm } from '@/core/writes/useForm'
import {
  AN_HOUR_MS,
  forgetKeptWork,
  useKeptWork,
  useWorkFromBefore,
} from '@/core/writes/useKeptWork'
import type { DashboardDialogs } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useCreateProduct, useUpdateProduct } from '../productWrites'
import { savedGroups } from './modifierGroups'
import {
  draftErrors,
  draftOf,
  isStoredAs,
  payloadOf,
  type ProductDraft,
  updateOf,
} from './productDraft'
import { hourMissingIn } from './serviceHour'
import { useFollowingPrices } from './useFollowingPrices'

/** What was typed, as the device keeps it. Changed options are laid over the rows of that time. */
type Work = Partial<ProductDraft> & {
  knownRows?: Product['modifiers']
  /** The stored values of the typed fields, without those that each sale changes. */
  over?: Partial<ProductDraft>
}
const SOLD: readonly (keyof ProductDraft)[] = ['stock', 'groups', 'isModifiersDirty']

export const keptWork: Shape<Work> = (kept) => {
  const { knownRows, over } = like<Pick<Work, 'knownRows' | 'over'>>({})(kept)
  return { ...typedInto(draftOf({}))(kept), knownRows, over }
}

const NO_MODIFIERS = 'Agrega al menos un modificador o desactiva "Usa modificadores".'

/** The editor's form for a new or a stored product: its fields, and how they are saved and kept. */
export function useProductForm(
  store: Store,
  payload: DashboardDialogs['productEditor'],
  {
    isOpen,
    onClose,
    isReadingPictures,
  }: { isOpen: boolean; onClose: () => void; isReadingPictures: boolean },
) {
  const products = useQuery({ ...productQueries.full(store.id), enabled: isOpen }).data ?? []
  const listed = payload.mode === 'edit' ? payload.product : undefined
  // A new service that was begun from the trips has a draft of its own, apart from other new products.
  const workOf = (which: WireId) => `product:${store.id}:${which}`
  const workName = workOf(listed?.id ?? payload.product?.product_type ?? 'new')
  const workFromBefore = useWorkFromBefore(workName, keptWork, listed && AN_HOUR_MS)
  const { knownRows = listed?.modifiers, over = {}, ...typedBefore } = workFromBefore ?? {}
  // The product as it was when the typing began.
  const opened = listed && { ...listed, modifiers: knownRows }
  // The product as it is now. Unedited fields follow it, so that a save doesn't undo a sale.
  const edited = opened && { ...opened, ...products.find(({ id }) => sameId(id, opened.id)) }
  const others = products.filter(({ id, name }) => name && !sameId(id, edited?.id))

  // An earlier form's creation may be settled here. It must not close this form, unless it is for the same
  // product, sent just before the phone dropped the page.
  const hasSent = useRef(false)
  const [sentName, setSentName] = useState(typedBefore.name?.trim() ?? '')
  const create = useCreateProduct(store, ({ name, product_type }) => {
    if (hasSent.current || name === typedBefore.name?.trim()) return onClose()
    // The product exists now, so its kept fields must not come back as the next new one.
    for (const begun of ['new', product_type]) {
      forgetKeptWork<Work>(workOf(begun), (kept) => kept.name?.trim() === name)
    }
  })
  const update = useUpdateProduct(store)
  const offerNewPrice = useFollowingPrices(store)

  const lacksModifiers = ({ has_modifiers, isModifiersDirty, groups }: ProductDraft) =>
    has_modifiers &&
    (!edited || (isModifiersDirty && !edited.modifiers?.length)) &&
    savedGroups(groups).length === 0

  const initial = draftOf(edited ?? { is_menu_item: true, ...payload.product })
  const form = useForm({
    initial,
    // A field that was changed elsewhere since takes the newer value.
    typed: fieldsWhere(typedBefore, (name) => !(name in over) || isSame(over[name], initial[name])),
    check: draftErrors,
    isReady: !isReadingPictures && (edited !== undefined || create.open === undefined),
    send: async (typed, changes) => {
      const hour = await hourMissingIn(typed, store)
      const draft = { ...typed, ...hour }
      if (lacksModifiers(draft)) {
        toast.error(NO_MODIFIERS)
        return false
      }
      hasSent.current = !edited
      setSentName(draft.name.trim())
      if (!edited) return create.run(payloadOf(draft, store))
      const isSaved = await update.run({
        productId: edited.id,
        data: (today) => updateOf({ ...draftOf(today), ...changes, ...hour }, store, today, opened),
        isStored: (now, sent) => isStoredAs(now, sent, store),
      })
      if (isSaved) {
        onClose()
        const [price, fires] = [decimalOf(draft.price_usdt), decimalOf(draft.price_fires)]
        // Compared with the product as it was opened, as a save without an answer has changed the price
        // already.
        offerNewPrice([{ before: opened, price, fires }], others)
      }
      return isSaved
    },
  })

  const { pictures: _tooLarge, ...changes } = form.changes
  // Nothing is kept while a change is on its way: if it arrives, its new options would be added once more.
  const isWork = isOpen && form.isChanged && !(listed && form.isSending)
  const isOver = (name: keyof ProductDraft) => name in changes && !SOLD.includes(name)
  useKeptWork<Work>(
    workName,
    isWork ? { ...changes, knownRows, over: listed && fieldsWhere(initial, isOver) } : null,
  )

  // The form is closed while sending: it ends with the answer, and later corrections would be lost.
  const isSent = form.isSending || (!edited && create.open?.name === sentName)
  return { form, isSent, edited, others, create }
}
