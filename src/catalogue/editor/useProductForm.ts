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

/** What was typed. Changed options are laid over the rows that the typing began with. */
type Work = Partial<ProductDraft> & {
  knownRows?: Product['modifiers']
  /** What the same fields had held, but for those that each sale changes, too. */
  over?: Partial<ProductDraft>
}
const SOLD: readonly (keyof ProductDraft)[] = ['stock', 'groups', 'isModifiersDirty']

const keptWork: Shape<Work> = (kept) => ({
  ...typedInto(draftOf({}))(kept),
  ...like<Pick<Work, 'knownRows' | 'over'>>({})(kept),
})

const NO_MODIFIERS = 'Agrega al menos un modificador o desactiva "Usa modificadores".'

/** The product that the editor was opened on, or a new one: its fields, and how they are saved and kept. */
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
  // A service that was begun among the trips doesn't come back as a new product.
  const workOf = (which: WireId) => `product:${store.id}:${which}`
  const workName = workOf(listed?.id ?? payload.product?.product_type ?? 'new')
  const workFromBefore = useWorkFromBefore(workName, keptWork, listed && AN_HOUR_MS)
  const { knownRows = listed?.modifiers, over = {}, ...typedBefore } = workFromBefore ?? {}
  // As it was when the typing began.
  const opened = listed && { ...listed, modifiers: knownRows }
  // As it is now. The fields follow it until they are edited, so that a save doesn't undo a sale's stock.
  const edited = opened && { ...opened, ...products.find(({ id }) => sameId(id, opened.id)) }
  const others = products.filter(({ id, name }) => name && !sameId(id, edited?.id))

  // A creation that an earlier form left open is settled here too, and must not close this one,
  // unless it is the same product, which was on its way when the phone dropped the page.
  const hasSent = useRef(false)
  const [sentName, setSentName] = useState(typedBefore.name?.trim() ?? '')
  const create = useCreateProduct(store, ({ name, product_type }) => {
    if (hasSent.current || name === typedBefore.name?.trim()) return onClose()
    // Found beside another product, it would come back as the next new one, or among the trips.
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
    // A price that somebody has set since is the newer one.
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
        // As it was opened: a save whose answer got lost has changed the price already.
        offerNewPrice([{ before: opened, price, fires }], others)
      }
      return isSaved
    },
  })

  const { pictures: _tooLarge, ...changes } = form.changes
  // A change on its way may arrive: its new options would be added once more.
  const isWork = isOpen && form.isChanged && !(listed && form.isSending)
  const isOver = (name: keyof ProductDraft) => name in changes && !SOLD.includes(name)
  useKeptWork<Work>(
    workName,
    isWork ? { ...changes, knownRows, over: listed && fieldsWhere(initial, isOver) } : null,
  )

  // It closes with the answer, and a price that was corrected meanwhile would go with it.
  const isSent = form.isSending || (!edited && create.open?.name === sentName)
  return { form, isSent, edited, others, create }
}
