/*
 * Switches one dialog between two forms, guest details and sign-in. What a guest types isn't held
 * here: each change goes up through `onChange` or into `delivery`, so it survives a visit to the
 * sign-in form and back. Submitting therefore passes no data, it only tells the caller to go on
 * with what it already has. Signing in takes the other way out and hands the caller the user's id.
 */
import { LocateFixed } from 'lucide-react'
import { type SubmitEvent, useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import type { Store } from '@/store/records'
import { Button, buttonClass } from '@/ui/Button'
import { PasswordField, TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { AtTheDoor } from './AtTheDoor'
import type { OrderDetails } from './orderDetails'
import { QuoteStatus } from './QuoteStatus'
import { ScheduleField } from './ScheduleField'
import type { Delivery } from './useDelivery'

interface GuestInfoModalProps {
  isOpen: boolean
  onClose: () => void
  store: Store
  delivery: Delivery
  /**
   * `scheduledFor` has two empty forms: null means that no time is wanted, and an empty string
   * that one is wanted but not chosen yet.
   */
  details: OrderDetails
  /**
   * Gets only the fields that changed, so the caller has to merge them into the rest.
   */
  onChange: (change: Partial<OrderDetails>) => void
  /**
   * Takes no arguments: the caller reads the details that `onChange` has been giving it.
   */
  handleGuestConfirm: () => void
  onSignedIn: (userId: string) => void
}

/** Lets a visitor order as a guest, or sign in without leaving the checkout. */
export function GuestInfoModal({ isOpen, onClose, onSignedIn, ...form }: GuestInfoModalProps) {
  // Held outside the dialog's content, so closing the dialog doesn't by itself return it to the
  // guest form.
  const [mode, setMode] = useState<'guest' | 'login'>('guest')
  return (
    <Dialog
      isOpen={isOpen}
      title={mode === 'guest' ? 'Completa tus datos' : 'Ingresar con mi cuenta'}
      onClose={onClose}
      ignoresBackdrop
    >
      {mode === 'guest' ? (
        <GuestForm {...form} onClose={onClose} onSignIn={() => setMode('login')} />
      ) : (
        <LoginForm
          onClose={onClose}
          onBack={() => setMode('guest')}
          onSignedIn={(userId) => {
            // Set back before the caller is told, so that a later opening starts with the guest
            // form again.
            setMode('guest')
            onSignedIn(userId)
          }}
        />
      )}
    </Dialog>
  )
}

function GuestForm({
  store,
  delivery,
  details,
  onChange,
  handleGuestConfirm,
  onClose,
  onSignIn,
}: Omit<GuestInfoModalProps, 'isOpen' | 'onSignedIn'> & { onSignIn: () => void }) {
  const { name, phone, email, scheduledFor } = details
  // The address as it stood when the delivery box was last toggled, so that unticking it by
  // mistake doesn't cost the buyer what they typed.
  const [takenBack, setTakenBack] = useState('')
  // `takenBack` is still the value from this render after the setter is called, and the restoring
  // depends on that. Unticking with "Calle 5" stores it and calls `want(false)`. Ticking again
  // stores whatever words stand now, but reads "Calle 5" and gives it to `change`. On a first tick
  // nothing is stored yet, so `want(true)` is called.
  const wantDelivery = (isWanted: boolean) => {
    setTakenBack(delivery.place.words)
    if (isWanted && takenBack) delivery.change(takenBack)
    else delivery.want(isWanted)
  }
  const submit = (event: SubmitEvent) => {
    // Without this the browser would send the form itself and reload the page, ending the checkout
    // in progress.
    event.preventDefault()
    // The form is `noValidate` and nothing is checked here, so the caller may get an empty name or
    // a malformed email and has to deal with it.
    handleGuestConfirm()
  }
  return (
    <form noValidate onSubmit={submit}>
      <div className="grid gap-4 pb-4">
        <p className="text-soft">
          Puedes completar tu pedido como invitado. Solo necesitamos tus datos de contacto para que
          la tienda pueda confirmarlo.
        </p>
        <TextField
          label="Nombre"
          autoComplete="name"
          value={name}
          onChange={(text) => onChange({ name: text })}
        />
        <TextField
          label="Teléfono / contacto"
          autoComplete="tel"
          value={phone}
          onChange={(text) => onChange({ phone: text })}
        />
        <TextField
          label="Correo (opcional)"
          type="email"
          autoComplete="email"
          value={email}
          onChange={(text) => onChange({ email: text })}
        />
        <Checkbox
          label="Quiero delivery para este pedido"
          hint={!store.can_do_delivery && '(No disponible: saldo insuficiente en tienda)'}
          // A delivery that was chosen before can still be given up.
          disabled={!store.can_do_delivery && !delivery.place.wanted}
          checked={delivery.place.wanted}
          onChange={wantDelivery}
        />
        {delivery.place.wanted && (
          <div className="grid gap-2">
            <TextArea
              label="Dirección o link de ubicación"
              placeholder="Escribe tu dirección, referencia o pega un link de Google Maps / WhatsApp"
              value={delivery.place.words}
              onChange={delivery.change}
            />
            <Button
              look="quiet"
              size="small"
              icon={<LocateFixed />}
              onClick={() => delivery.locate(delivery.place.words)}
            >
              Usar mi ubicación actual
            </Button>
            <AtTheDoor address={delivery.place.words} visitorsPhone={phone} />
            <QuoteStatus {...delivery.quote} />
          </div>
        )}
        <Checkbox
          label="Quiero programar este pedido para otra fecha y hora"
          checked={scheduledFor !== null}
          onChange={(isWanted) => onChange({ scheduledFor: isWanted ? '' : null })}
        />
        {scheduledFor !== null && (
          <ScheduleField
            value={scheduledFor}
            onChange={(time) => onChange({ scheduledFor: time })}
          />
        )}
        <div className="flex flex-wrap items-center gap-2 text-note text-soft">
          <Button look="quiet" size="small" onClick={onSignIn}>
            Ingresar con mi cuenta
          </Button>
          o continúa como invitado completando los campos.
        </div>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button type="submit">Continuar y enviar pedido</Button>
      </DialogActions>
    </form>
  )
}

function LoginForm({
  onBack,
  onClose,
  onSignedIn,
}: {
  onBack: () => void
  onClose: () => void
  onSignedIn: (userId: string) => void
}) {
  // `loading` comes from the session, not from this form, and drives both the busy button and its
  // label.
  const { loading, loginWithCredentials } = useAuth()
  // Username and password live only in this form: going back to the guest form drops them.
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')

  const handleInlineLogin = async (event: SubmitEvent) => {
    event.preventDefault()
    // The username is trimmed here and again when it is sent, because keyboards and autofill tend
    // to add spaces. The password is left exactly as typed, since a space can be part of it.
    if (!username.trim() || !password) {
      toast.error('Ingresa usuario y contraseña para iniciar sesión')
      return
    }
    const result = await loginWithCredentials(username.trim(), password)
    // The id is taken from the result itself, so the caller needn't wait for a render in which the
    // session has the user.
    if (result.success) onSignedIn(result.user.id)
    else if (result.needs_password_setup) {
      // An account without a password can't get in through this form, so the message names the
      // link below that leads to the full login page. After any failure both fields keep their
      // text.
      toast.error('Tu cuenta aún no tiene contraseña. Toca «Entrar de otra forma» para crearla.')
    }
  }

  return (
    <form noValidate onSubmit={handleInlineLogin}>
      <div className="grid gap-4 pb-4">
        <p className="text-soft">
          Inicia sesión para continuar con tu pedido sin perder el carrito.
        </p>
        <TextField
          label="Usuario, email o CI"
          autoComplete="username"
          autoCapitalize="none"
          value={username}
          onChange={setUsername}
        />
        <PasswordField label="Contraseña" value={password} onChange={setPassword} />
        <Button type="submit" isBusy={loading}>
          {loading ? 'Iniciando...' : 'Iniciar sesión y continuar pedido'}
        </Button>
        {/* The login page also takes Google, a phone or a first password. The cart comes along. */}
        <Link to={paths.login(paths.marketCart)} className={buttonClass({ look: 'quiet' })}>
          Entrar de otra forma
        </Link>
        <div className="flex flex-wrap items-center gap-2 text-note text-soft">
          <Button look="quiet" size="small" onClick={onBack}>
            Volver a invitado
          </Button>
          o usa tus datos para continuar.
        </div>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cerrar
        </Button>
      </DialogActions>
    </form>
  )
}
