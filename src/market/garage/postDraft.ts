import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { FormErrors } from '@/core/writes/useForm'
import type { GarageSalePostPayload, GarageSaleProduct, PostType } from '../garageRecords'

export const MOST_PHOTOS = 3

/** A post while it is being written. */
export interface PostDraft {
  title: string
  type: PostType
  description: string
  price: string
  stock: string
  community: WireId | null
  photos: string[]
  mainPhoto: string
}

export function draftOf(post: Partial<GarageSaleProduct>): PostDraft {
  const listed = post.image_urls?.filter(Boolean) ?? []
  const mainPhoto = post.image_url ?? ''
  const type = post.product_type ?? post.type ?? 'product'
  return {
    title: post.name ?? '',
    type,
    description: post.description ?? '',
    price: String(post.price_usdt ?? ''),
    // A service has a stock of 0. If it becomes a thing, it must not begin as sold out.
    stock: type === 'service' ? '1' : String(post.stock ?? 1),
    community: post.location_id ?? null,
    photos: listed.length > 0 ? listed.slice(0, MOST_PHOTOS) : [mainPhoto].filter(Boolean),
    mainPhoto,
  }
}

/** The newest photo comes first; one that is there already moves to the front. */
export const withPhoto = (photos: string[], photo: string): string[] =>
  [photo, ...photos.filter((held) => held !== photo)].slice(0, MOST_PHOTOS)

export const checkDraft = ({ title, price, type, stock }: PostDraft): FormErrors<PostDraft> => ({
  title: !title.trim() && 'El nombre es requerido',
  price: (!price || toNumber(price, -1) < 0) && 'El precio debe ser un número válido',
  stock:
    type === 'product' &&
    !/^\d*$/.test(stock.trim()) &&
    'El stock debe ser un número entero, de 0 en adelante',
})

export const payloadOf = (draft: PostDraft): GarageSalePostPayload => ({
  name: draft.title.trim(),
  description: draft.description.trim(),
  price_usdt: draft.price,
  product_type: draft.type,
  stock: draft.type === 'service' ? 0 : Number.parseInt(draft.stock, 10) || 0,
  location_id: draft.community,
  image_url: draft.mainPhoto,
  image_urls: draft.photos,
})
