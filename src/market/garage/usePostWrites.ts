import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { isSame } from '@/core/writes/useForm'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { GarageSalePostPayload, GarageSaleProduct } from '../garageRecords'
import { draftOf, payloadOf, type PostDraft } from './postDraft'
import { garageQueries, POSTS } from './queries'

/** The name of a new post, for its kept draft and for its write. */
export const NEW_POST = 'garage-sale-post'
export const NEW_PHOTOS = 'garage-sale-photos'

const pathOf = (id: WireId) => apiPath`/api/user-garage-sales/products/${id}`

interface PostChange {
  opened: GarageSaleProduct
  changes: Partial<PostDraft>
}

const comparable = (post: GarageSalePostPayload) => ({
  ...post,
  price_usdt: toNumber(post.price_usdt),
})
const postNow = async (wanted: WireId) =>
  (await storedNow(garageQueries.dashboard())).products?.find(({ id }) => sameId(id, wanted))

async function changePost({ opened, changes }: PostChange): Promise<unknown> {
  // Only edited fields change. The rest is read anew: the thing may have been bought, or got
  // another price on another device.
  const post = payloadOf({ ...draftOf((await postNow(opened.id)) ?? opened), ...changes })
  return orFoundInPlace(http.put(pathOf(opened.id), post), async () => {
    const now = await postNow(opened.id)
    // Photos aren't compared: a new one has an address by now.
    return now && isSame(comparable(payloadOf(draftOf(now))), comparable(post))
  })
}

/** What a seller can do with posts; `onDone` is called after each success. */
export function usePostWrites(onDone: (write: 'create' | 'edit') => void) {
  // A new post carries no key against repetition, so after a lost answer the dashboard tells
  // whether it exists.
  const create = useCheckedWrite({
    name: NEW_POST,
    send: (post: GarageSalePostPayload) =>
      http.post<unknown>('/api/user-garage-sales/products', post),
    ...byNewRow({
      read: async () => (await readNow(garageQueries.dashboard())).products ?? [],
      fits: ({ name }, post: GarageSalePostPayload) => name === post.name,
    }),
    refreshes: [POSTS],
    success: 'Publicación creada con éxito',
    failure: 'Error al crear la publicación',
    onSuccess: () => {
      forgetKeptWork(NEW_POST)
      forgetKeptWork(NEW_PHOTOS)
      onDone('create')
    },
  })
  const edit = useWrite({
    send: changePost,
    refreshes: [POSTS],
    success: 'Publicación actualizada',
    failure: 'Error al actualizar la publicación',
    onSuccess: () => onDone('edit'),
  })
  const remove = useWrite({
    send: (id: WireId) =>
      orFoundInPlace<unknown>(http.delete(pathOf(id)), async () => !(await postNow(id))),
    refreshes: [POSTS],
    success: 'Publicación eliminada',
    failure: 'Error al eliminar la publicación',
  })
  return { create, edit, remove }
}
