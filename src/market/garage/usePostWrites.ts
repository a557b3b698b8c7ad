import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { storedNow } from '@/core/writes/storedNow'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { GarageSalePostPayload, GarageSaleProduct } from '../garageRecords'
import { draftOf, payloadOf, type PostDraft } from './postDraft'
import { garageQueries, POSTS } from './queries'

/** Names the new post as it is written, and as it is sent. */
export const NEW_POST = 'garage-sale-post'

const pathOf = (id: WireId) => apiPath`/api/user-garage-sales/products/${id}`

interface PostChange {
  opened: GarageSaleProduct
  changes: Partial<PostDraft>
}

/** The thing may be bought, or get another price on another device, while its text is edited here. */
async function changedPost({ opened, changes }: PostChange): Promise<GarageSalePostPayload> {
  const { products } = await storedNow(garageQueries.dashboard())
  const today = products?.find(({ id }) => sameId(id, opened.id)) ?? opened
  return payloadOf({ ...draftOf(today), ...changes })
}

/** What a seller can do with posts; `onDone` hears of each success. */
export function usePostWrites(onDone: (write: 'create' | 'edit' | 'remove') => void) {
  // A new post carries no key against repetition: after a lost answer only the dashboard can tell.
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
      onDone('create')
    },
  })
  const edit = useWrite({
    send: async (change: PostChange) =>
      http.put(pathOf(change.opened.id), await changedPost(change)),
    refreshes: [POSTS],
    success: 'Publicación actualizada',
    failure: 'Error al actualizar la publicación',
    onSuccess: () => onDone('edit'),
  })
  const remove = useWrite({
    send: (id: WireId) => http.delete(pathOf(id)),
    refreshes: [POSTS],
    success: 'Publicación eliminada',
    failure: 'Error al eliminar la publicación',
    onSuccess: () => onDone('remove'),
  })
  return { create, edit, remove }
}
