import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { publicQueries } from '@/public_site/queries'
import type { ChangelogPayload } from '../offerRecords'
import { isStored } from '../shared/isStored'
import { useAction } from '../shared/useAction'
import { changelogQuery } from './queries'

interface Saved {
  /** Null for a new entry. */
  id: WireId | null
  entry: ChangelogPayload
}

const written = byNewRow({
  read: () => readNow(changelogQuery),
  fits: (row, { id, entry }: Saved) => (id === null || sameId(row.id, id)) && isStored(entry, row),
})

/** Saves a new or a stored entry, one at a time. */
export const useEntrySaving = ({
  isChange,
  refuseIfChanged,
  onSuccess,
}: {
  /** Whether the entry is a stored one. */
  isChange: boolean
  /** The function of that name from the form. */
  refuseIfChanged: () => Promise<void>
  onSuccess: () => void
}) =>
  useAction<Saved, unknown, WireId[]>({
    on: 'changelog',
    does: 'save',
    send: ({ id, entry }) =>
      id === null
        ? http.post('/api/admin/changelog', entry)
        : http.put(apiPath`/api/admin/changelog/${id}`, entry),
    refreshes: [changelogQuery.queryKey, publicQueries.changelog.queryKey],
    before: async (saved) => {
      await refuseIfChanged()
      return written.before(saved)
    },
    // A stored entry also counts as saved if nothing in it was changed.
    find: (saved, known) => written.find(saved, saved.id === null ? known : []),
    success: (_, { id }) =>
      id === null ? 'Entrada de changelog creada' : 'Entrada de changelog actualizada',
    failure: isChange
      ? 'Error al actualizar entrada de changelog'
      : 'Error al crear entrada de changelog',
    onSuccess,
  })
