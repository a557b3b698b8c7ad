/*
 * Shows one store job of a user with a button that removes it. The row reads the user's jobs
 * afresh twice over: to compare the role before the removal, and to find out whether the job is
 * gone.
 */
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { readNow } from '@/core/writes/storedNow'
import { jobName } from '@/store/people/jobs'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import { ListRow } from '@/ui/lists/List'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { refuseIfChanged } from '../shared/useStoredRow'
import { userJobsQuery } from './queries'

/** A store where the user works, with the button that ends the job. */
export function JobRow({ job, userId }: { job: StoreStaffEntry; userId: WireId }) {
  // Finds the job by its own id in a fresh list; undefined means that it no longer exists.
  const readJob = async () =>
    (await readNow(userJobsQuery(userId))).find(({ id }) => sameId(id, job.id))
  // If the job is already gone, the check falls back to the role on screen and so compares two
  // equal values: a vanished job isn't taken for a changed one.
  const remove = useAction<void, unknown, void>({
    on: `job:${job.id}`,
    does: 'remove',
    // A colleague may have changed the role meanwhile, for example to owner.
    before: async () => refuseIfChanged(job.role, (await readJob())?.role ?? job.role),
    send: () => http.delete(apiPath`/api/admin/store-staff/${job.id}`),
    refreshes: [userJobsQuery(userId).queryKey],
    // Here success is absence: true once the fresh list lacks the job.
    find: async () => !(await readJob()),
    success: doneWith('Asignación eliminada', job.store_name, jobName(job.role)),
    failure: 'Error al eliminar asignación de tienda',
  })
  return (
    <ListRow
      title={job.store_name}
      note={`@${job.store_slug} • ${jobName(job.role)}`}
      action={
        <ActionButton of={remove} whom={job.store_name} look="danger" size="small">
          Quitar
        </ActionButton>
      }
    />
  )
}
