/*
 * Lists a store's staff and lets each member's role and appointment setting be changed in place,
 * with no save button. Both controls pass a copy of the member with one field replaced to their
 * write, which sends only what its endpoint needs. The rows are drawn from the cached staff list,
 * so a change shows once that list is updated or read again. The roles come from the parent and
 * may still be undefined.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { OWN_RIGHTS } from '@/store/people/staffPermissions'
import type { StoreRole, StoreStaffMember } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { SelectField } from '@/ui/fields/SelectField'
import { SavedCheckbox } from '@/ui/fields/Toggles'
import { Loaded, partOf } from '@/ui/lists/Loaded'
import { QuietLine } from '@/ui/TitledCard'

const COLUMNS = ['Usuario', 'Nombre', 'Rol', 'Acepta citas']

/**
 * Without `roles` the table still shows; its role fields then offer just the disabled prompt.
 */
export function StaffTable({ storeId, roles }: { storeId: WireId; roles?: StoreRole[] }) {
  const queryClient = useQueryClient()
  // Kept in one constant, as the read, both refreshes and the cache update below must use the same
  // key.
  const staffQuery = storeQueries.staff(storeId)
  const staff = useQuery(staffQuery)
  // Names the person by `user_id`, while the appointment write puts the row's `id` in its path;
  // the two aren't interchangeable. The user's own rights are refreshed too, as the changed member
  // may be the one who is signed in.
  const assign = useWrite({
    rowOf: ({ id }) => id,
    send: ({ user_id, role: role_key }: StoreStaffMember) =>
      orSentAgain(() =>
        http.post(apiPath`/api/store/${storeId}/roles/assign`, { user_id, role_key }),
      ),
    refreshes: [staffQuery.queryKey, OWN_RIGHTS],
    // The second argument is the member as passed to `run`, so `role` is the newly chosen one and
    // not the one before.
    success: (_, { display_name, username, role }) =>
      doneWith('Rol de staff actualizado', display_name || username, role),
    failure: 'No se pudo actualizar el rol de staff',
  })
  const setBookable = useWrite({
    rowOf: ({ id }) => id,
    send: ({ id, accepts_appointments }: StoreStaffMember) =>
      orSentAgain(() =>
        http.patch(apiPath`/api/store/${storeId}/roles/staff/${id}/appointments`, {
          accepts_appointments,
        }),
      ),
    refreshes: [staffQuery.queryKey],
    success: 'Configuración de citas del staff actualizada',
    failure: 'No se pudo actualizar la configuración de citas del staff',
    // Puts the sent value into the cached list, from which the checkbox gets its state, so that it
    // needn't wait for the new read. With no cached list the updater returns undefined, and the
    // cache is left as it is.
    onSuccess: (_, { id, accepts_appointments }) =>
      queryClient.setQueryData(staffQuery.queryKey, (members) =>
        members?.map((one) => (one.id === id ? { ...one, accepts_appointments } : one)),
      ),
  })
  // The first option can be shown but not picked. It stands for a member whose role isn't in the
  // list, so such a member can be given a role but not set back to none.
  const options = [
    { value: '', label: 'Seleccionar rol…', disabled: true },
    ...(roles ?? []).map(({ role_key }) => ({ value: role_key, label: role_key })),
  ]

  // Only an explicit `true` ticks the box, so a member without the appointment setting shows as
  // unticked.
  const rowOf = (member: StoreStaffMember) => (
    <tr
      key={member.id}
      className="border-t border-line max-sm:grid max-sm:grid-cols-2 max-sm:items-center max-sm:py-2 *:py-1 *:pr-3 sm:*:py-2"
    >
      <th scope="row" className="font-semibold wrap-anywhere">
        {member.username || member.user_id}
      </th>
      <td className="text-soft">{member.display_name || '—'}</td>
      <td>
        <SelectField
          label={`Rol de ${member.username || member.user_id}`}
          isLabelHidden
          options={options}
          // A select without a matching option would show its first one.
          value={options.some(({ value }) => value === member.role) ? member.role : ''}
          disabled={assign.isRunning}
          onChange={(role_key) => void assign.run({ ...member, role: role_key })}
        />
      </td>
      <td>
        <SavedCheckbox
          label="Habilitado"
          hint={<span className="sm:hidden">Acepta citas</span>}
          checked={member.accepts_appointments === true}
          save={(isOn) => setBookable.run({ ...member, accepts_appointments: isOn })}
        />
      </td>
    </tr>
  )

  // Filters for display only: the cached list keeps everyone. A member with no `is_active` value
  // counts as active, since only `false` removes a row.
  return (
    <Loaded
      // Staff who have left are still in the answer, for the sales that name them.
      read={partOf(staff, (all) => all.filter(({ is_active }) => is_active !== false))}
      failure="No pudimos leer el staff"
      skeleton={<QuietLine>Cargando staff…</QuietLine>}
    >
      {(members) =>
        members.length === 0 ? (
          <QuietLine>No hay registros de staff para esta tienda todavía.</QuietLine>
        ) : (
          <table className="relative w-full text-left">
            <thead className="text-note text-soft max-sm:sr-only">
              <tr>
                {COLUMNS.map((column) => (
                  <th key={column} className="pb-2 font-medium">
                    {column}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>{members.map(rowOf)}</tbody>
          </table>
        )
      }
    </Loaded>
  )
}
