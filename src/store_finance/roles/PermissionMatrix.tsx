import { Check } from 'lucide-react'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { rowNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { OWN_RIGHTS } from '@/store/people/staffPermissions'
import type { StoreRole } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { QuietLine } from '@/ui/TitledCard'

interface Grant {
  role: StoreRole
  permission: string
  isGranted: boolean
}

const grantsOf = ({ permissions }: StoreRole) => listOf(permissions)

/** Gives permissions to roles and takes them away. Its rows are the permissions that any role has. */
export function PermissionMatrix({
  storeId,
  roles,
  isStale,
  shown,
  onChange,
}: {
  storeId: WireId
  roles: StoreRole[]
  /** Whether the roles are being read again, so that the shown ones may be out of date. */
  isStale: boolean
  /** The rows shown before. They stay, so that a permission can be given back after its last role lost it. */
  shown: string[]
  onChange: (rows: string[]) => void
}) {
  const update = useWrite({
    rowOf: ({ permission }) => permission,
    send: ({ role, permission, isGranted }: Grant) =>
      orSentAgain(async () => {
        // The role's whole list is sent, so it is made from the stored one: others may have changed it.
        const today = await rowNow(storeQueries.roles(storeId), role)
        const { display_name, description } = today
        const others = grantsOf(today).filter((one) => one !== permission)
        return http.put(apiPath`/api/store/${storeId}/roles/${role.id}`, {
          display_name,
          description,
          permissions: isGranted ? [...others, permission] : others,
        })
      }),
    refreshes: [storeQueries.roles(storeId).queryKey, OWN_RIGHTS],
    failure: 'No se pudo actualizar los permisos del rol de tienda',
  })
  /** The last pressed cell. Its next press counts only after a pause, as a second tap would undo the first. */
  const [pressed, setPressed] = useState('')
  if (roles.length === 0) {
    return <QuietLine>Aún no hay roles configurados para esta tienda.</QuietLine>
  }

  const rows = [...new Set([...shown, ...roles.flatMap(grantsOf)])].filter(
    (one) => typeof one === 'string',
  )
  const cellOf = (role: StoreRole, permission: string) => {
    const isHeld = grantsOf(role).includes(permission)
    const isLocked = update.isRunning || isStale || !Array.isArray(role.permissions)
    const cell = `${role.id}:${permission}`
    const toggle = () => {
      if (isLocked) return
      setPressed(cell)
      onChange(rows)
      void update.run({ role, permission, isGranted: !isHeld })
    }
    return (
      <td key={role.id}>
        <button
          type="button"
          aria-label={`${permission}: ${role.role_key ?? ''}`}
          aria-pressed={isHeld}
          // `disabled` would take the keyboard's focus out of the table.
          aria-disabled={isLocked}
          aria-busy={isLocked}
          data-weighty={cell === pressed || undefined}
          onClick={toggle}
          className="group mx-auto grid size-11 place-items-center rounded-full aria-disabled:opacity-60"
        >
          <span className="grid size-6 place-items-center rounded-full border border-faint text-transparent group-aria-pressed:border-accent group-aria-pressed:bg-accent group-aria-pressed:text-on-accent">
            <Check className="size-4" strokeWidth={3} />
          </span>
        </button>
      </td>
    )
  }

  return (
    <div className="max-h-[calc(60dvh-3rem)] overflow-auto">
      <table className="w-full text-note">
        <thead className="sticky top-0 z-2 bg-panel text-soft">
          <tr className="*:pb-2 *:font-medium">
            <th className="sticky left-0 bg-panel text-left">Permiso</th>
            {roles.map(({ id, role_key }) => (
              <th key={id} className="px-2">
                {role_key}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((permission) => (
            <tr key={permission} className="border-t border-line">
              <th
                scope="row"
                className="sticky left-0 z-1 min-w-40 bg-panel pr-2 text-left font-medium wrap-anywhere"
              >
                {permission}
              </th>
              {roles.map((role) => cellOf(role, permission))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
