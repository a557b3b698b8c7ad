import { useState } from 'react'
import { atName, formatAmount, formatShortAmount, withAside } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import type { AdminUserRow, CredentialsReset } from '../userRecords'
import { nameOf } from './nameOf'
import { type UserFilters, USERS } from './queries'
import { UserRolesEditor } from './UserRolesEditor'

const SIGNS: Partial<Record<string, string>> = { mavo: '👑', admin: '⚙️' }

/** A thief may have changed where it goes, so the staff read it before they help. */
function whoGetsIn({ email, tg_id }: AdminUserRow): string {
  const places = [email, tg_id && `Telegram ${tg_id}`].filter(Boolean)
  return places.length === 0
    ? 'Entrará con su teléfono y un código por SMS.'
    : `El código llegará a ${places.join(' y a ')}. ${places.length > 1 ? '¿Son' : '¿Es'} de quien te escribe?`
}

/** Who somebody is, what they have, and what the staff can do for them. */
export function UserCard({
  user,
  filters,
  onJobs,
}: {
  user: AdminUserRow
  /** What the list shows. */
  filters: UserFilters
  onJobs: () => void
}) {
  const { hasRole } = useAuth()
  const [temporary, setTemporary] = useState<string | null>()
  const reset = useAction({
    on: `user:${user.id}`,
    does: 'reset',
    question: () =>
      `¿Reiniciar clave y pregunta de seguridad para ${user.username || 'este usuario'}?\n\nEl usuario deberá establecer una nueva contraseña y configurar de nuevo su pregunta de seguridad.\n\n${whoGetsIn(user)}`,
    send: () => http.post<CredentialsReset>(apiPath`/api/admin/users/${user.id}/reset-credentials`),
    refreshes: [USERS],
    find: {
      untold: `No llegó respuesta: puede que la clave de ${user.username || 'este usuario'} ya esté reiniciada. Si repites, tendrá que crear otra.`,
      what: () => withAside(nameOf(user), atName(user.username)),
    },
    success: 'Credenciales reiniciadas correctamente',
    failure: 'Error al reiniciar credenciales',
    onSuccess: (answer) => setTemporary(answer?.temporary_password),
  })
  const name = nameOf(user)
  return (
    // Fifty at once: those out of sight are laid out when they come near.
    <li className="[contain-intrinsic-height:auto_10.25rem] [content-visibility:auto]">
      <Card className="grid h-full content-between gap-3">
        <div className="flex justify-between gap-3">
          <div className="min-w-0 wrap-anywhere">
            <h2 className="text-section">{name}</h2>
            <p className="text-note text-soft">
              @{user.username} • ID: {user.tg_id}
            </p>
          </div>
          <p className="shrink-0 text-right font-semibold">
            <span className="block">💰 {formatShortAmount(user.coins_balance)}</span>
            <span className="block">🔥 {formatAmount(user.fires_balance)}</span>
          </p>
        </div>
        <ul aria-label="Roles" className="flex flex-wrap gap-2">
          {user.roles?.map((role) => (
            <li key={role} className="rounded-full bg-raised px-2.5 py-1 text-note font-medium">
              {SIGNS[role] ?? '👤'} {role}
            </li>
          ))}
        </ul>
        {temporary && (
          <Notice tone="good">
            Su clave temporal es <b>{temporary}</b>. Pásasela: al entrar elegirá otra.
          </Notice>
        )}
        <div className="flex flex-wrap gap-2">
          {hasRole('mavo') && <UserRolesEditor user={user} filters={filters} />}
          <ActionButton
            of={reset}
            whom={`de ${name}`}
            look="quiet"
            size="small"
            className="max-sm:flex-1"
          >
            Reiniciar clave
          </ActionButton>
          <Button look="quiet" size="small" onClick={onJobs}>
            Tiendas <span className="sr-only">de {name}</span>
          </Button>
        </div>
      </Card>
    </li>
  )
}
