/*
 * Shows a dialog that gives a user a role in a store and lists the roles they hold. One query
 * brings the stores to choose from, another the user's jobs. The form passes its values to the
 * assign action, which compares the job on screen with a fresh read before it posts. The action
 * names the jobs query as the one to refresh, and JobRow does the same for removals, so the list
 * below the form follows both.
 */
import { useQuery } from '@tanstack/react-query'
import { withAside } from '@/core/format'
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { type Job, JOBS } from '@/store/people/jobs'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import type { Store } from '@/store/records'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { Loaded, LoadedList } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { consoleLists } from '../queries'
import { ActionButton } from '../shared/ActionButton'
import { StoreSelect } from '../shared/StoreSelect'
import { useAction } from '../shared/useAction'
import { refuseIfChanged } from '../shared/useStoredRow'
import type { AdminUserRow, JobAssignment } from '../userRecords'
import { JobRow } from './JobRow'
import { fullNameOf } from './nameOf'
import { userJobsQuery } from './queries'

/**
 * Object.entries types its keys as plain strings, so the cast brings back Job. The options keep
 * the order of JOBS.
 */
const JOB_OPTIONS = Object.entries(JOBS).map(([value, label]) => ({ value: value as Job, label }))

/**
 * The role has a real default, but the store starts as "", which means none chosen. That is why
 * send tests the store alone.
 */
const START: { store: string; role: Job } = { store: '', role: 'seller' }

/**
 * The value is text because the form holds the store as a string. The type is added after a dot if
 * there is one: 'estetica' is shown as 'Estética', other types as they are stored.
 */
const optionOf = ({ id, name, slug, store_type: type }: Store) => ({
  value: String(id),
  label: `${withAside(name, slug)}${type ? ` • ${type === 'estetica' ? 'Estética' : type}` : ''}`,
})

/** The stores where a user works, and their role there. */
export function AdminStoreStaffModal({ user, ...control }: DialogControl & { user: AdminUserRow }) {
  const stores = useQuery(consoleLists.stores)
  const jobs = useQuery(userJobsQuery(user.id))
  const assign = useAction<JobAssignment, unknown, void>({
    on: `jobs:${user.id}`,
    does: 'assign',
    // Assigning replaces the user's role in the store, which a colleague may have just given.
    before: async ({ store_id }) => {
      // Gives the user's role in the chosen store, or undefined if there is none. The default
      // covers jobs that aren't loaded yet, which then count as no role.
      const roleIn = (all: readonly StoreStaffEntry[] = []) =>
        all.find((job) => sameId(job.store_id, store_id))?.role
      // Sets the role known on screen against a fresh one. If the list shows 'seller' for the
      // store and the fresh read finds 'owner', the two differ; undefined on both sides means a
      // new assignment.
      refuseIfChanged(roleIn(jobs.data), roleIn(await readNow(userJobsQuery(user.id))))
    },
    send: (job) => http.post('/api/admin/store-staff/assign', job),
    refreshes: [userJobsQuery(user.id).queryKey],
    // Looks for store and role together. The store alone would prove nothing, as the user may have
    // had another role there before.
    find: async ({ store_id, role }) =>
      (await readNow(userJobsQuery(user.id))).some(
        (job) => sameId(job.store_id, store_id) && job.role === role,
      ),
    success: 'Rol de tienda asignado',
    failure: 'Error al asignar rol de tienda',
  })
  const form = useForm({
    initial: START,
    dropsWork: true,
    // Without a store, a message is shown and false is returned, so no call is made. Otherwise the
    // result of the action is handed on to the form.
    send: ({ store, role }) => {
      if (store) return assign.run({ user_id: user.id, store_id: store, role })
      toast.error('Selecciona tienda y rol')
      return false
    },
  })

  // The role field and the button stay in place while the stores load, fail or turn out to be
  // none. Saving then ends in the message from send.
  return (
    <Dialog
      {...control}
      title="Roles de tienda"
      note={`Gestiona las tiendas de ${fullNameOf(user)}.`}
    >
      <div className="grid gap-6">
        <Form form={form}>
          <Loaded
            read={stores}
            failure="No pudimos cargar las tiendas"
            skeleton={<p className="text-soft">Cargando tiendas...</p>}
          >
            {(all) =>
              all.length === 0 ? (
                <p className="text-soft">
                  No hay tiendas configuradas. Crea una desde Admin &gt; Tiendas.
                </p>
              ) : (
                <StoreSelect
                  label="Tienda"
                  placeholder="Selecciona una tienda"
                  stores={all}
                  optionOf={optionOf}
                  {...form.field('store')}
                />
              )
            }
          </Loaded>
          <SelectField label="Rol en la tienda" options={JOB_OPTIONS} {...form.field('role')} />
          <ActionButton of={assign} form={form} whom={null}>
            Guardar asignación
          </ActionButton>
        </Form>
        <Section title="Asignaciones actuales">
          <LoadedList
            label="Asignaciones actuales"
            read={jobs}
            failure="No pudimos cargar las asignaciones"
            skeleton={<p className="text-soft">Cargando...</p>}
            empty="Este usuario no tiene tiendas asignadas."
          >
            {(job) => <JobRow key={job.id} job={job} userId={user.id} />}
          </LoadedList>
        </Section>
      </div>
    </Dialog>
  )
}
