import { safeHref } from '@/core/links/sitePaths'
import { toNumber } from '@/core/numbers'
import { decimalOf, wholeNumberOf } from '@/core/typedNumbers'
import { listOf, type WireId } from '@/core/wire'
import { fieldsWhere, type FormErrors, type FormOf, isSame } from '@/core/writes/useForm'
import type { JointOwner, Product, Store, TierAssignment } from '@/store/records'
import type { ProductLink, ProductSavePayload } from '../records'
import {
  groupsOf,
  lacksName,
  type ModifierGroup,
  savedGroups,
  variantStock,
  withRowsOf,
} from './modifierGroups'

export const MOST_PICTURES = 10

/** A product as the editor's fields hold it. */
export interface ProductDraft {
  product_type: 'product' | 'service'
  name: string
  sku: string
  stock: string
  category_id: string
  description: string
  links: ProductLink[]
  /** The main picture comes first. */
  pictures: string[]
  price_usdt: string
  price_fires: string
  is_menu_item: boolean
  is_active: boolean
  has_modifiers: boolean
  accepts_fires: boolean
  has_calendar: boolean
  default_duration_minutes: string
  visibility: 'all' | TierAssignment['mode']
  tierIds: WireId[]
  tier_visibility_affects_pos: boolean
  groups: ModifierGroup[]
  /** Whether options were edited: an update sends the product's rows only then. */
  isModifiersDirty: boolean
  isJoint: boolean
  jointOwners: JointOwner[]
}

export type ProductFormState = FormOf<ProductDraft>

const numberText = (value: unknown) => String(toNumber(value, ''))

function picturesOf({ image_url, image_urls }: Partial<Product>): string[] {
  const listed = listOf(image_urls)
  // A purchase or an import sets only the main picture.
  const pictures = [image_url ?? '', ...listed].filter(Boolean)
  return [...new Set(pictures)].slice(0, MOST_PICTURES)
}

export function jointOwnersOf(product: Partial<Product>): JointOwner[] {
  const { conjunto_users, conjunto_user_id: id, conjunto_user_name: display_name } = product
  if (conjunto_users?.length) return conjunto_users
  return id ? [{ id, display_name }] : []
}

/** Older records have their kind in `type`. */
export function draftOf(product: Partial<Product> & { type?: string }): ProductDraft {
  const tiers = listOf(product.assigned_tiers)
  const tierMode = tiers.some(({ mode }) => mode === 'include') ? 'include' : 'exclude'
  const links = listOf(product.links)
  const jointOwners = jointOwnersOf(product)
  return {
    product_type: (product.product_type ?? product.type) === 'service' ? 'service' : 'product',
    name: product.name ?? '',
    sku: product.sku ?? '',
    stock: String(toNumber(product.stock)),
    category_id: String(product.category_id ?? ''),
    description: product.description ?? '',
    links: links.map(({ title, url }) => ({ title: title ?? '', url: url ?? '' })),
    pictures: picturesOf(product),
    price_usdt: numberText(product.price_usdt),
    price_fires: numberText(product.price_fires),
    is_menu_item: Boolean(product.is_menu_item),
    is_active: product.is_active !== false,
    has_modifiers: Boolean(product.has_modifiers),
    accepts_fires: Boolean(product.accepts_fires),
    has_calendar: product.has_calendar === true,
    default_duration_minutes: numberText(product.default_duration_minutes),
    visibility: tiers.length > 0 ? tierMode : 'all',
    tierIds: tiers.map(({ tier_id }) => tier_id),
    tier_visibility_affects_pos: Boolean(product.tier_visibility_affects_pos),
    groups: groupsOf(product.modifiers),
    isModifiersDirty: false,
    isJoint: jointOwners.length > 0,
    jointOwners,
  }
}

export const canBeBooked = ({ product_type }: ProductDraft, { store_type }: Store): boolean =>
  product_type === 'service' && store_type === 'estetica'

/** The stock of all variants together; null if none is counted or options are switched off. */
export const countedStock = ({
  has_modifiers,
  groups,
}: Pick<ProductDraft, 'has_modifiers' | 'groups'>) => (has_modifiers ? variantStock(groups) : null)

export const stockOf = (draft: ProductDraft): string =>
  draft.product_type === 'service' ? '0' : String(countedStock(draft) ?? draft.stock)

const wholeStockOf = (text: string) => Math.max(0, wholeNumberOf(text))

const BAD_LINK = 'Usa una dirección que empiece con https:// o con /'

export const draftErrors = ({
  name,
  links,
  has_modifiers,
  groups,
  isJoint,
  jointOwners,
}: ProductDraft): FormErrors<ProductDraft> => ({
  name: !name.trim() && 'Escribe el nombre',
  // A typed name isn't enough: only a chosen user is told of sales.
  jointOwners:
    isJoint && jointOwners.length === 0 && 'Elige un usuario de la lista o desactiva esta opción.',
  // A group without a name isn't saved, nor are its options.
  ...Object.fromEntries(
    groups.map(({ groupName, options }, place) => [
      `groups.${place}`,
      has_modifiers &&
        !groupName.trim() &&
        options.some((option) => option.name.trim()) &&
        'Escribe el nombre',
    ]),
  ),
  ...Object.fromEntries(
    groups.flatMap((group, place) =>
      group.options.map((option, row) => [
        `groups.${place}.${row}`,
        has_modifiers && lacksName(option, group) && 'Escribe el nombre',
      ]),
    ),
  ),
  ...Object.fromEntries(
    links.map(({ url }, place) => [`links.${place}`, url.trim() && !safeHref(url) && BAD_LINK]),
  ),
})

export function payloadOf(draft: ProductDraft, store: Store): ProductSavePayload {
  const { visibility: mode, pictures } = draft
  const isBookable = canBeBooked(draft, store)
  return {
    sku: draft.sku.trim() || undefined,
    name: draft.name.trim(),
    description: draft.description.trim(),
    category_id: draft.category_id || undefined,
    price_usdt: draft.price_usdt,
    price_fires: draft.price_fires,
    product_type: draft.product_type,
    is_menu_item: draft.is_menu_item,
    is_active: draft.is_active,
    has_modifiers: draft.has_modifiers,
    accepts_fires: draft.accepts_fires,
    image_url: pictures[0] ?? '',
    image_urls: pictures,
    stock: wholeStockOf(stockOf(draft)),
    modifierGroups: savedGroups(draft.groups),
    has_calendar: isBookable && draft.has_calendar,
    default_duration_minutes: isBookable ? draft.default_duration_minutes : '',
    conjunto_user_ids: draft.isJoint ? draft.jointOwners.map(({ id }) => id) : [],
    tier_visibility_affects_pos: draft.tier_visibility_affects_pos,
    tier_assignments: mode === 'all' ? [] : draft.tierIds.map((tier_id) => ({ tier_id, mode })),
    links: draft.links.filter(({ title, url }) => title.trim() || url.trim()),
  }
}

/** A payload in a form that can be compared. Options go without their ids, as new ones get others. */
const plain = ({
  price_usdt = '',
  price_fires = '',
  modifierGroups,
  ...fields
}: Partial<ProductSavePayload>) => ({
  ...fields,
  prices: [price_usdt, price_fires].map(decimalOf),
  groups: modifierGroups?.map(({ color: _, options, ...group }) => ({
    ...group,
    options: options.map((option) => ({ ...option, id: null })),
  })),
})

/** Whether an update has been stored. One with new pictures can't be recognised: they get another address. */
export function isStoredAs(now: Product, sent: Partial<ProductSavePayload>, store: Store): boolean {
  const stored = payloadOf(draftOf(now), store)
  return isSame(plain({ ...sent, ...fieldsWhere(stored, (name) => name in sent) }), plain(sent))
}

/**
 * The stock of a product after an edit. Gifts and losses change only the product's own count, not that of a
 * variant. So the sum of the variants replaces the product's count only if the edit has changed that sum.
 */
export function editedStockOf(draft: ProductDraft, product: Product, opened = product): string {
  const groups = withRowsOf(product.modifiers, draft.groups, opened.modifiers)
  const sum = countedStock({ ...draft, groups })
  const isSameSum = sum !== null && sum === countedStock(draftOf(product))
  return isSameSum && draft.product_type !== 'service'
    ? String(toNumber(product.stock))
    : stockOf({ ...draft, groups })
}

/**
 * An update without the fields that weren't edited: options and stock may have changed meanwhile, and a stock
 * may be 2.5 kg or not counted at all.
 */
export function updateOf(
  draft: ProductDraft,
  store: Store,
  product: Product,
  opened = product,
): ProductSavePayload {
  const stock = editedStockOf(draft, product, opened)
  const groups = withRowsOf(product.modifiers, draft.groups, opened.modifiers)
  const payload = payloadOf({ ...draft, groups }, store)
  payload.stock = wholeStockOf(stock)
  if (!draft.isModifiersDirty) delete payload.modifierGroups
  if (stock === String(toNumber(product.stock))) delete payload.stock
  return payload
}
