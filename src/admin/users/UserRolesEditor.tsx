/*
 * Puts a button on the card that opens RolesPanel, and owns what the panel works with: the ticked
 * roles and the action that stores them. Ticks are kept with the stored roles they were made over,
 * so that they can be dropped when those change. The update sends the full list of roles, which is
 * why it first compares the card's roles with a fresh read.
 */
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { LatePopover } from '@/core/screens/lateDialogs'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { useAction } from '../shared/useAction'
import { refuseIfChanged } from '../shared/useStoredRow'
import type { AdminUserRow, RolesUpdate, RolesUpdated } from '../userRecords'
import { fullNameOf, nameOf } from './nameOf'
import { readUser, type UserFilters, USERS } from './queries'
import { RolesPanel } from './RolesPanel'

/**
 * Compares without regard to order: ['vip', 'user'] equals ['user', 'vip']. toSorted returns a
 * copy, so the arrays in props and state aren't reordered.
 */
const isSame = (some: readonly string[], others: readonly string[]) =>
  some.toSorted().join() === others.toSorted().join()

/** A user's roles on the platform. Only its owner can change them. */
export function UserRolesEditor({
  user,
  filters,
}: {
  user: AdminUserRow
  /** The filters of the list of users. */
  filters: UserFilters
}) {
  const { user: self, refreshUser } = useAuth()
  const isSelf = sameId(self?.id, user.id)
  // roles holds the ticks, over the stored roles beneath them. If over is ['user'] and the row now
  // has ['user', 'vip'], both are set to the new list during rendering; the next pass finds them
  // equal, so this doesn't loop.
  const [choice, setChoice] = useState({ roles: user.roles, over: user.roles })
  // Ticks are dropped if the stored roles have changed meanwhile.
  if (!isSame(choice.over, user.roles)) setChoice({ roles: user.roles, over: user.roles })

  const update = useAction({
    on: `user:${user.id}`,
    does: 'roles',
    // The roles sent replace the whole list, so one that was given since the card was read would
    // be lost without this check.
    before: async () => refuseIfChanged(user.roles, (await readUser(user, filters)).roles),
    send: (roles: string[]) =>
      http.patch<RolesUpdated | undefined>(apiPath`/api/admin/users/${user.id}/roles`, {
        roles,
        reason: 'Actualización desde panel de gestión de usuarios',
      } satisfies RolesUpdate),
    refreshes: [USERS],
    // Returns false if the roles aren't stored, otherwise an object shaped like the answer of the
    // call. It carries no message, so success falls back to its own text.
    find: async (roles) => {
      const now = await readUser(user, filters)
      return isSame(now.roles, roles) && { data: now }
    },
    success: (answer) => answer?.message || 'Roles actualizados correctamente',
    failure: 'Error al actualizar roles',
    // Someone who changed their own roles needs their session read again, as it still holds the
    // old ones. void drops the promise, so nothing waits for it.
    onSuccess: () => isSelf && void refreshUser(),
  })

  const trigger = (
    <Button
      look="quiet"
      size="small"
      title="Gestionar roles"
      className="[&[data-popup-open]>svg]:rotate-180"
    >
      Roles <span className="sr-only">de {nameOf(user)}</span>
      <ChevronDown className="transition-transform duration-150" />
    </Button>
  )
  // isChanged ignores the order of ticking, so unticking and ticking the same role again leaves
  // nothing to save. onChoose keeps over as it was, since only the ticks have changed.
  return (
    <LatePopover opensAbove label={`Roles de ${nameOf(user)}`} trigger={trigger}>
      {(close) => (
        <RolesPanel
          name={fullNameOf(user)}
          isSelf={isSelf}
          current={user.roles}
          chosen={choice.roles}
          isChanged={!isSame(choice.roles, user.roles)}
          onChoose={(roles) => setChoice({ ...choice, roles })}
          update={update}
          close={close}
        />
      )}
    </LatePopover>
  )
}
