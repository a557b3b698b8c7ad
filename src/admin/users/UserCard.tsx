/*
 * Shows a user with balances and roles, and lets staff reset their credentials, edit their roles
 * or open their stores. A reset runs in one of two ways: with null it keeps every way to sign in,
 * with a WayIn it keeps that one alone. Both go through resetOrChoose, which offers the limited
 * resets when a reset wasn't done. The helpers above the card work out the ways to sign in, for
 * the question, the buttons and the check before sending.
 */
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

/**
 * Roles without an entry get a plain figure in the card. Partial makes the lookup possibly
 * undefined, so that this default is needed.
 */
const SIGNS: Partial<Record<string, string>> = { mavo: '👑', admin: '⚙️' }

function waysInto(user: AdminUserRow): WayIn[] {
  // A back end that doesn't list these fields can't limit a reset to one of them either.
  const areListed = user.email !== undefined || user.phone !== undefined
  // Null and empty fields drop out, and the order is fixed: a user with tg_id 42, a phone and a
  // null e-mail gives ['tg_id', 'phone']. tg_id doesn't count as a sign that the fields are
  // listed; with the other two undefined the result is empty, even if there is a tg_id.
  return areListed ? (['email', 'tg_id', 'phone'] as const).filter((way) => user[way]) : []
}
const placeOf = (user: AdminUserRow, way: WayIn) =>
  way === 'tg_id' ? `Telegram ${user.tg_id}` : String(user[way])
/**
 * The values are compared, not just the kinds of ways, so that a replaced e-mail or phone is
 * noticed as well as an added or removed one.
 */
const placesOf = (user: AdminUserRow) => waysInto(user).map((way) => placeOf(user, way))

/** Says where the code will be sent, as a thief may have changed that. */
function whoGetsIn(user: AdminUserRow): string {
  // Without known ways there is nothing to compare with the person who writes, so the question
  // ends without this part.
  const ways = waysInto(user)
  if (ways.length === 0) return ''
  // The phone is left out because it is used by SMS and has a sentence of its own. An e-mail and
  // Telegram 42 are joined by ' y a '; a user with just a phone gets no sentence about a code.
  const places = ways.filter((way) => way !== 'phone').map((way) => placeOf(user, way))
  const code = places.length > 0 ? `El código llegará a ${places.join(' y a ')}. ` : ''
  const phone = user.phone ? `Se entra por SMS con ${user.phone}. ` : ''
  return `\n\n${code}${phone}¿Son los datos de quien te escribe? Si le robaron la cuenta, cancela y toca «Solo …»: así no se pagan los retiros que esperan.`
}

/** A user's data and balance, with the actions that staff can take. */
export function UserCard({
  user,
  filters,
  onJobs,
}: {
  user: AdminUserRow
  /** The filters of the list. */
  filters: UserFilters
  onJobs: () => void
}) {
  const { hasRole } = useAuth()
  // Undefined before a reset and null if the answer brought no password; the notice is hidden for
  // both. The password is held here alone, so it is gone once the card leaves the page.
  const [temporary, setTemporary] = useState<string | null>()
  const [isChoosing, setIsChoosing] = useState(false)
  const reset = useAction<WayIn | null, CredentialsReset, void>({
    on: `user:${user.id}`,
    does: 'reset',
    // The text depends on the input. For a limited reset it names the way that stays and says that
    // the rest is removed; for a full one it adds the details from whoGetsIn.
    question: (only) =>
      `¿Reiniciar clave y pregunta de seguridad para ${user.username || 'este usuario'}?\n\nEl usuario deberá establecer una nueva contraseña y configurar de nuevo su pregunta de seguridad.${only ? `\n\nSolo entrará con ${placeOf(user, only)}: lo demás se quita de su cuenta, y los retiros que esperan no se pagan.` : whoGetsIn(user)}`,
    // The address for the code may have been changed since the list was read, perhaps by a thief.
    before: async () => refuseIfChanged(placesOf(user), placesOf(await readUser(user, filters))),
    // A full reset is posted without a body, a limited one with the way to keep, such as { only:
    // 'email' }.
    send: (only) =>
      http.post<CredentialsReset>(
        apiPath`/api/admin/users/${user.id}/reset-credentials`,
        only ? ({ only } satisfies ResetRequest) : undefined,
      ),
    refreshes: [USERS],
    find: {
      untold: `No llegó respuesta: puede que la clave de ${user.username || 'este usuario'} ya esté reiniciada. Si repites, tendrá que crear otra.`,
      // A user row holds nothing that shows a finished reset, so find has texts for an unknown
      // outcome here, not a function that reads the row again as in UserRolesEditor.
      what: () => fullNameOf(user),
    },
    success: 'Credenciales reiniciadas correctamente',
    failure: 'Error al reiniciar credenciales',
    // The answer itself may be missing, hence the optional access.
    onSuccess: (answer) => setTemporary(answer?.temporary_password),
  })
  const name = nameOf(user)
  const ways = waysInto(user)
  // Keeps the state of the one reset action and replaces its run. The main button and the «Solo …»
  // buttons share it, so they are the same action with different inputs.
  const resetOrChoose = {
    ...reset,
    run: async (only: WayIn | null) => {
      const isDone = await reset.run(only)
      // The question tells staff to cancel and then tap «Solo …», so a reset that wasn't done
      // opens those buttons, if there are ways to offer. A finished one closes them.
      setIsChoosing(!isDone && ways.length > 0)
      return isDone
    },
  }
  // The choice is hidden while a reset runs, though isChoosing stays set until run has ended. The
  // roles editor is rendered for the mavo role alone.
  return (
    // Cards out of sight are laid out only when they come near.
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
          <Notice tone="warning" title="¿Le robaron la cuenta?">
            Elige lo que es, sin duda, de quien te escribe. Lo demás se quita, y los Fuegos de los
            retiros que esperan vuelven a su billetera.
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
