/*
 * Renders the profile and contact tabs and the footer that saves them. Both tabs edit values of
 * the one `profile.form`, so a bad alias typed in the first can hold up a save made from the
 * second. The alias check, the reading of the record and the decision whether a save is allowed
 * come from `ProfileEditor`; the components display them.
 */
import type { User } from '@/core/session/user'
import { Form } from '@/core/writes/Form'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { DialogFooter } from '@/ui/overlays/Dialog'
import { ButtonPair, RecordNotes } from './parts'
import type { ProfileEditor } from './useProfileForm'

/**
 * Used both as the field's `maxLength` and in the counter beneath it, so the limit and the text
 * that announces it change together. `BIO_LENGTH` works the same way.
 */
const NICKNAME_LENGTH = 20
const BIO_LENGTH = 500

/**
 * The user name comes from `user` and not from the form, because it can't be edited and must not
 * become part of what is saved.
 */
export function ProfileTab({ user, profile }: { user: User; profile: ProfileEditor }) {
  const { form } = profile
  return (
    <Form form={form} className="grid gap-3">
      <RecordNotes read={profile.read} isRestored={form.isRestored} />
      <dl className="grid gap-1.5">
        <dt className="text-note font-medium text-soft">Nombre de Usuario</dt>
        <dd className="flex min-h-12 items-center justify-between gap-3 rounded-field bg-raised px-4">
          <span className="min-w-0 text-[1rem] wrap-anywhere text-soft">@{user.username}</span>
          <span className="shrink-0 text-note text-faint">🔒 No editable</span>
        </dd>
        <dd className="text-note text-faint">Tu identificador único en TarvoQOR</dd>
      </dl>
      <TextField
        label="Nombre para Mostrar"
        placeholder="Ej: Andrea Rojas"
        hint="Cómo te verán los demás usuarios"
        autoComplete="name"
        maxLength={50}
        {...form.field('display_name')}
      />
      <NicknameField profile={profile} />
      <TextArea
        label="Biografía (opcional)"
        placeholder="Cuéntanos algo sobre ti..."
        rows={4}
        maxLength={BIO_LENGTH}
        hint={
          <div className="text-right">
            {form.values.bio.length}/{BIO_LENGTH} caracteres
          </div>
        }
        {...form.field('bio')}
      />
    </Form>
  )
}

/**
 * Shows the alias with its character count and the result of the availability check. Border and
 * text both follow `nicknameCheck`, so they agree once a check has finished.
 */
function NicknameField({ profile }: { profile: ProfileEditor }) {
  const { form, nicknameCheck: check, isCheckingNickname } = profile
  // Has three outcomes: available, taken with a reason, or nothing at all. With no check the first
  // test fails and `check &&` yields an empty value, so an untested alias isn't marked as bad.
  const verdict = check?.available ? (
    <b className="font-semibold text-good">✓ Disponible</b>
  ) : (
    check && <b className="font-semibold text-bad">✗ {check.reason}</b>
  )
  // The status line keeps the height of one line even when empty, so the fields below don't jump
  // when a verdict appears. Its `status` role lets screen readers announce the change.
  return (
    <TextField
      label="Alias (opcional)"
      placeholder="Ej: El Rey del Bingo"
      autoComplete="off"
      maxLength={NICKNAME_LENGTH}
      className={check && (check.available ? '[&_input]:border-good!' : '[&_input]:border-bad!')}
      hint={
        <div className="grid grid-cols-[1fr_auto] gap-x-3">
          <span>Apodo único (sin palabras ofensivas)</span>
          <span>
            {form.values.nickname.length}/{NICKNAME_LENGTH} caracteres
          </span>
          <span role="status" className="col-span-2 min-h-lh">
            {isCheckingNickname ? 'Verificando...' : verdict}
          </span>
        </div>
      }
      {...form.field('nickname')}
    />
  )
}

/**
 * Edits the email address. The hint about the password appears only while `profile.isEmailNew` is
 * true.
 */
export function ContactTab({ profile }: { profile: ProfileEditor }) {
  // The alias is edited in the other tab, so its failure would be invisible here and the disabled
  // save button would have no explanation. The comparison below is strictly with `false`: a
  // missing check gives `undefined` and shows no message.
  const alias = profile.nicknameCheck
  return (
    <Form form={profile.form}>
      <RecordNotes read={profile.read} />
      <TextField
        label="Correo Electrónico"
        type="email"
        placeholder="tu.correo@ejemplo.com"
        autoComplete="email"
        hint={
          profile.isEmailNew && (
            <span className="text-coin">Se requerirá tu contraseña para cambiar el email</span>
          )
        }
        {...profile.form.field('email')}
      />
      {alias?.available === false && (
        <p role="status" className="text-note text-bad">
          Para guardar, cambia antes tu alias en «Perfil»: {alias.reason}
        </p>
      )}
      <Notice title="Nota sobre verificación:">
        <p className="text-soft">
          Por el momento, solo necesitas que tu email coincida al momento del registro. La
          verificación por código estará disponible en una futura actualización.
        </p>
      </Notice>
    </Form>
  )
}

/**
 * Holds the save button outside the `Form` element, so it depends on the props in
 * `form.submitButton` to submit it. `disabled` comes after the spread and therefore has the last
 * word.
 */
export function ProfileActions({
  profile,
  isBusy,
  onCancel,
}: {
  profile: ProfileEditor
  isBusy: boolean
  onCancel: () => void
}) {
  return (
    <DialogFooter>
      <ButtonPair>
        <Button look="quiet" disabled={isBusy} onClick={onCancel}>
          Cancelar
        </Button>
        <Button {...profile.form.submitButton} disabled={isBusy || !profile.canSave}>
          {profile.isRunning ? 'Guardando...' : 'Guardar Cambios'}
        </Button>
      </ButtonPair>
    </DialogFooter>
  )
}
