/*
 * Lists the platform's users with a search and a role filter, and opens a dialog for the stores
 * where one of them works. The filters from useListAddress feed the query and also go to each
 * card, because a card reads its user again under the same filters before it acts. The page keeps
 * one pile of dialogs for all cards: a card's button puts its user on it, and the dialog gets that
 * user back.
 */
import { useQuery } from '@tanstack/react-query'
import { formatCount } from '@/core/format'
import { useListAddress } from '@/core/links/useListAddress'
import { toNumber } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { SearchField } from '@/ui/fields/SearchField'
import { figureOf } from '@/ui/FigureCard'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { SectionHead } from '../shared/SectionHead'
import { UntoldNotices } from '../shared/UntoldNotices'
import type { AdminUserRow } from '../userRecords'
import { usersQuery } from './queries'
import { UserCard } from './UserCard'

/**
 * The dialog's code sits behind a dynamic import, apart from the page's own. The import gives the
 * whole module, so the named export is picked from it.
 */
const AdminStoreStaffModal = lazyPart(() =>
  import('./AdminStoreStaffModal').then((m) => m.AdminStoreStaffModal),
)

/**
 * Choices for the filter only. The roles that can be given to a user come from a query in
 * RolesPanel.
 */
const ROLES = [
  { value: 'user', label: 'Usuario' },
  { value: 'vip', label: 'VIP' },
  { value: 'moderator', label: 'Moderador' },
  { value: 'admin', label: 'Admin' },
  { value: 'ruvo', label: 'Ruvo' },
]

/** All users of the platform, with the actions that only staff can take. */
export function AdminUsersPage() {
  const list = useListAddress('users', { filters: { search: '', role: '' } })
  const read = useQuery(usersQuery(list.filters))
  // The type ties the name 'jobs' to the row that open must pass and that the dialog's render
  // function receives.
  const dialogs = useDialogPile<{ jobs: AdminUserRow }>()
  // Uses the total of the answer, not the number of rows, since the answer may hold fewer. With 50
  // rows and a total of 340, the line under the list says that 50 of 340 are shown.
  const { value } = figureOf(read, ({ total }) => ({ value: formatCount(total) }))
  // The notices ask for "user:", the start of the key that UserCard gives its reset, so they
  // aren't bound to one card. A missing users list is treated like an empty one.
  return (
    <>
      <SectionHead title="Gestión de Usuarios">
        <p className="text-right text-note text-soft">
          Usuarios totales <b className="block text-section text-ink">{value}</b>
        </p>
      </SectionHead>
      <UntoldNotices on="user:" title="Esta clave puede estar ya reiniciada" className="mb-4">
        Si la reinicias otra vez, tendrá que crear otra.
      </UntoldNotices>
      <div className="mb-3 flex gap-2">
        <SearchField
          label="Buscar usuario..."
          className="flex-1 sm:max-w-md"
          // Each letter searches at once.
          pauseMs={0}
          {...list.filter('search')}
        />
        <FilterChoice
          label="Todos los roles"
          allLabel="Todos los roles"
          options={ROLES}
          {...list.filter('role')}
        />
      </div>
      <Loaded read={read} failure="No pudimos cargar los usuarios">
        {({ users, total }) =>
          !users?.length ? (
            <NoRows>Ningún usuario coincide con la búsqueda.</NoRows>
          ) : (
            <>
              <ul aria-label="Usuarios" className="grid gap-3 md:grid-cols-2 2xl:grid-cols-3">
                {users.map((user) => (
                  <UserCard
                    key={user.id}
                    user={user}
                    filters={list.filters}
                    onJobs={() => dialogs.open('jobs', user)}
                  />
                ))}
              </ul>
              {toNumber(total) > users.length && (
                <p className="mt-4 text-center text-note text-faint">
                  Se muestran {users.length} de {formatCount(total)}. Busca para encontrar a otros.
                </p>
              )}
            </>
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="jobs">
        {(control, user) => <AdminStoreStaffModal {...control} user={user} />}
      </PiledDialog>
    </>
  )
}
