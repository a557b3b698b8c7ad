import { useState } from 'react'
import { formatAmount, formatShortAmount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { refuseIfChanged } from '../shared/useStoredRow'
import type { AdminUserRow, CredentialsReset, ResetRequest, WayIn } from '../userRecords'
import { fullNameOf, nameOf } from './nameOf'
import { readUser, type UserFilters, USERS } from './queries'
import { UserRolesEditor } from './UserRolesEditor'

const SIGNS: Partial<Record<string, string>> = { mavo: '👑', admin: '⚙️' }

const waysInto = (user: AdminUserRow): WayIn[] =>
  (['email', 'tg_id', 'phone'] as const).filter((way) => user[way])
const placeOf = (user: AdminUserRow, way: WayIn) =>
  way === 'tg_id' ? `Telegram ${user.tg_id}` : String(user[way])
const placesOf = (user: AdminUserRow) => waysInto(user).map((way) => placeOf(user, way))

/** A thief may have changed where it goes, so the staff read it before they help. */
function whoGetsIn(user: AdminUserRow): string {
  const ways = waysInto(user)
  const places = ways.filter((way) => way !== 'phone').map((way) => placeOf(user, way))
  if (places.length === 0) return 'Entrará con su teléfono y un código por SMS.'
  const code = `El código llegará a ${places.join(' y a ')}.`
  if (ways.length === 1) return `${code} ¿Es de quien te escribe?`
  const phone = user.phone ? `También se entra por SMS con ${user.phone}. ` : ''
  return `${phone}${code} ¿Son de quien te escribe? Si algo no lo es, cancela y elige qué queda.`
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
  const [isChoosing, setIsChoosing] = useState(false)
  const reset = useAction<WayIn | null, CredentialsReset, void>({
    on: `user:${user.id}`,
    does: 'reset',
    question: (only) =>
      `¿Reiniciar clave y pregunta de seguridad para ${user.username || 'este usuario'}?\n\nEl usuario deberá establecer una nueva contraseña y configurar de nuevo su pregunta de seguridad.\n\n${only ? `Solo entrará con ${placeOf(user, only)}: lo demás se quita de su cuenta.` : whoGetsIn(user)}`,
    // A thief may have put in their own address since the list was read.
    before: async () => refuseIfChanged(placesOf(user), placesOf(await readUser(user, filters))),
    send: (only) =>
      http.post<CredentialsReset>(
        apiPath`/api/admin/users/${user.id}/reset-credentials`,
        only ? ({ only } satisfies ResetRequest) : undefined,
      ),
    refreshes: [USERS],
    find: {
      untold: `No llegó respuesta: puede que la clave de ${user.username || 'este usuario'} ya esté reiniciada. Si repites, tendrá que crear otra.`,
      what: () => fullNameOf(user),
    },
    success: 'Credenciales reiniciadas correctamente',
    failure: 'Error al reiniciar credenciales',
    onSuccess: (answer) => setTemporary(answer?.temporary_password),
  })
  const name = nameOf(user)
  const ways = waysInto(user)
  const resetOrChoose = {
    ...reset,
    run: async (only: WayIn | null) => {
      const isDone = await reset.run(only)
      setIsChoosing(!isDone && ways.length > 1)
      return isDone
    },
  }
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
        {isChoosing && !reset.isRunning && (
          <Notice tone="warning" title="¿Cuál es, sin duda, de quien te escribe?">
            Los demás se quitan de la cuenta, y un ladrón no vuelve por ellos.
            <span className="mt-3 flex flex-wrap gap-2">
              {ways.map((way) => (
                <ActionButton
                  key={way}
                  of={resetOrChoose}
                  input={way}
                  whom={null}
                  look="quiet"
                  size="small"
                  className="wrap-anywhere"
                >
                  Solo {placeOf(user, way)}
                </ActionButton>
              ))}
            </span>
          </Notice>
        )}
        <div className="flex flex-wrap gap-2">
          {hasRole('mavo') && <UserRolesEditor user={user} filters={filters} />}
          <ActionButton
            of={resetOrChoose}
            input={null}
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
