/*
 * Shows a store's roles, its staff and the permissions of each role as three tabs of one dialog.
 * The roles are read here once and shared: the role list and the matrix wait for them, while the
 * staff page gets whatever has arrived so far. The staff table does its own reading when its tab
 * is shown. This component also keeps the matrix's rows, which have to outlive a change of tab.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { SupportLink } from '@/core/links/SupportLink'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import type { StoreRole } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Badge } from '@/ui/Badge'
import { Loaded } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { Tabs } from '@/ui/Tabs'
import { QuietLine } from '@/ui/TitledCard'
import { PermissionMatrix } from './PermissionMatrix'
import { StaffTable } from './StaffTable'

/**
 * Supplies both the tabs and the heading above each page. `as const` keeps the values as literals,
 * from which the type of `page` is made, so a new entry widens that type too. The page code below
 * treats whatever is neither "staff" nor "roles" as the matrix, so a fourth entry needs a branch
 * of its own.
 */
const PAGES = [
  { value: 'roles', label: 'Roles', heading: 'Roles configurados' },
  { value: 'staff', label: 'Staff', heading: 'Staff actual' },
  { value: 'permissions', label: 'Permisos', heading: 'Matriz de permisos por rol' },
] as const

/**
 * `control` goes to the dialog whole, and its `isOpen` also decides whether the roles are read.
 */
export function StoreRolesModal({ storeId, ...control }: DialogControl & { storeId: WireId }) {
  const [page, setPage] = useState<(typeof PAGES)[number]['value']>('roles')
  // Kept here, as the matrix is removed while another page shows.
  const [permissionRows, setPermissionRows] = useState<string[]>([])
  // Reads nothing while the dialog is closed. A later read that is running or has failed leaves
  // the earlier roles on screen, which is why the matrix is told through `isStale` to lock its
  // cells until they are current.
  const roles = useQuery({ ...storeQueries.roles(storeId), enabled: control.isOpen })
  return (
    <Dialog {...control} width="full" title="Roles y Staff de tienda">
      <Tabs label="Roles y Staff" isEven tabs={PAGES} value={page} onChange={setPage}>
        {/* Every page has the same height, so that the tabs stay in place. */}
        <div className="grid h-[60dvh] grid-cols-1 content-start gap-3 overflow-y-auto">
          <h3 className="text-section">{PAGES.find(({ value }) => value === page)?.heading}</h3>
          {page === 'staff' ? (
            <>
              <p className="text-note text-soft">
                Para agregar o quitar a alguien, escribe a la{' '}
                <SupportLink>administración de la plataforma</SupportLink>. Quien no deba cobrar
                más, deja de hacerlo en cuanto le das un rol sin punto de venta. Un mesonero también
                cobra.
              </p>
              <StaffTable storeId={storeId} roles={roles.data} />
            </>
          ) : (
            <Loaded
              read={roles}
              failure="No pudimos leer los roles"
              skeleton={<QuietLine>Cargando roles…</QuietLine>}
            >
              {(list) =>
                page === 'roles' ? (
                  <RoleList roles={list} />
                ) : (
                  <PermissionMatrix
                    storeId={storeId}
                    roles={list}
                    isStale={roles.isFetching || roles.isError}
                    shown={permissionRows}
                    onChange={setPermissionRows}
                  />
                )
              }
            </Loaded>
          )}
        </div>
      </Tabs>
    </Dialog>
  )
}

/**
 * Gets a list that has already loaded, so an empty one means that the store has no roles, not that
 * they are still on their way.
 */
function RoleList({ roles }: { roles: StoreRole[] }) {
  if (roles.length === 0) {
    return (
      <QuietLine>
        Aún no hay roles configurados para esta tienda. El dueño seguirá teniendo acceso completo
        por defecto.
      </QuietLine>
    )
  }
  // A role without a display name goes by its key. Permissions that aren't an array show as a
  // dash, while an empty array leaves nothing after the label, so the two cases can be told apart.
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
    <ul tabIndex={0} className="divide-y divide-line">
      {roles.map(({ id, role_key, display_name, description, permissions, is_system }) => (
        <li key={id} className="grid gap-1 py-3">
          <div className="flex flex-wrap items-center gap-2">
            <span className="font-semibold">{display_name || role_key}</span>
            <span className="font-mono text-note text-soft">{role_key}</span>
            {is_system && <Badge>System</Badge>}
          </div>
          {description && <p className="text-soft">{description}</p>}
          <p className="text-note wrap-anywhere text-faint">
            Permisos: {Array.isArray(permissions) ? permissions.join(', ') : '—'}
          </p>
        </li>
      ))}
    </ul>
  )
}
