import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import type { GarageSalePostPayload } from '../garageRecords'
import { garageQueries, POSTS } from './queries'

const pathOf = (id: WireId) => apiPath`/api/user-garage-sales/products/${id}`

/** What a seller can do with posts; `onDone` hears of each success. */
export function usePostWrites(onDone: (write: 'create' | 'edit' | 'remove') => void) {
  // A new post carries no key against repetition: after a lost answer only the dashboard can tell.
  const create = useCheckedWrite({
    name: 'garage-sale-post',
    send: (post: GarageSalePostPayload) =>
      http.post<unknown>('/api/user-garage-sales/products', post),
    ...byNewRow({
      read: async () => (await readNow(garageQueries.dashboard())).products ?? [],
      fits: ({ name }, post: GarageSalePostPayload) => name === post.name,
    }),
    refreshes: [POSTS],
    success: 'Publicación creada con éxito',
    failure: 'Error al crear la publicación',
    onSuccess: () => onDone('create'),
  })
  const edit = useWrite({
    send: ({ id, post }: { id: WireId; post: GarageSalePostPayload }) => http.put(pathOf(id), post),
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
