/*
 * Shows whether a security answer is set and lets the user set or change it. `security.draft`
 * decides the view: without a draft there is the current state with a button that calls
 * `security.open`, and with one there is the form. Each field patches the draft through `edit`,
 * and submitting hands the whole draft to `security.save`. The stored answer is never displayed,
 * only whether there is one.
 */
import type { User } from '@/core/session/user'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { PasswordField, TextField } from '@/ui/fields/TextField'
import { BOX, ButtonPair, EnterForm, Intro, Points } from './parts'
import type { SecurityEditor } from './useSecurityEditor'

/**
 * Stands below both views, so the advice can still be read while the answer is being typed.
 */
const ADVICE = [
  'Usa una respuesta que solo tú conozcas',
  'Evita información pública (fecha de nacimiento, etc.)',
  'No compartas tu respuesta con nadie',
]

/**
 * `isBusy` disables opening and saving, while the cancel button follows `security.isRunning`
 * alone. A form that is open can thus be left while something else is running, but not in the
 * middle of its own save.
 */
export function SecurityTab({
  user,
  security,
  isBusy,
}: {
  user: User
  security: SecurityEditor
  isBusy: boolean
}) {
  // Each call of `edit` names one field, such as `{ answer }`. The draft is also the source of the
  // values shown, so the inputs hold nothing of their own that could differ from what is saved.
  const { draft, edit } = security
  // Inside the form branch TypeScript knows that `draft` is set, so `save` gets it without a
  // further check. The save button needs a non-empty answer and a non-empty current password.
  return (
    <div className="grid gap-4">
      <Intro title="🔒 Respuesta de Seguridad">
        Esta respuesta te permite recuperar tu clave si la olvidas. Manténla segura y memorable.
      </Intro>
      {draft ? (
        <EnterForm onSend={() => security.save(draft)}>
          <TextField
            label="Pregunta de Seguridad"
            placeholder="Ej: ¿Nombre de tu primera mascota?"
            hint="Mínimo 5 caracteres, máximo 255"
            autoComplete="off"
            value={draft.question}
            onChange={(question) => edit({ question })}
          />
          <TextField
            label="Nueva Respuesta de Seguridad"
            placeholder="Tu respuesta secreta"
            hint="Mínimo 3 caracteres, máximo 255"
            autoComplete="off"
            spellCheck={false}
            value={draft.answer}
            onChange={(answer) => edit({ answer })}
          />
          {/* Without this, a password manager takes the answer for the user name. */}
          <input hidden readOnly name="username" autoComplete="username" value={user.username} />
          <PasswordField
            label="Confirma con tu Clave Actual"
            placeholder="Tu contraseña actual"
            value={draft.password}
            onChange={(password) => edit({ password })}
          />
          <ButtonPair>
            <Button look="quiet" disabled={security.isRunning} onClick={security.cancel}>
              Cancelar
            </Button>
            <Button
              type="submit"
              isBusy={security.isRunning}
              disabled={isBusy || !draft.answer || !draft.password}
            >
              {security.isRunning ? 'Guardando...' : 'Guardar'}
            </Button>
          </ButtonPair>
        </EnterForm>
      ) : (
        <div className={BOX}>
          <p className="flex items-center justify-between gap-3 font-semibold">
            Estado actual:
            <Badge tone={user.security_answer ? 'good' : 'bad'}>
              {user.security_answer ? '✅ Configurada' : '❌ No configurada'}
            </Badge>
          </p>
          <p className="wrap-anywhere text-soft">
            {user.security_question
              ? `Pregunta actual: ${user.security_question}`
              : 'Aún no has configurado una pregunta de seguridad.'}
          </p>
          <Button disabled={isBusy} onClick={() => void security.open()}>
            {user.security_answer ? 'Cambiar Respuesta' : 'Configurar Respuesta'}
          </Button>
        </div>
      )}
      <Points title="Consejos de seguridad:" points={ADVICE} />
    </div>
  )
}
