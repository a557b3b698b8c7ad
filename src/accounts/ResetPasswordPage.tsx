/*
 * Resets a forgotten password in two stages: the identifier fetches the account's security
 * question, then the answer to it is sent. Leaving the identifier field copies its text to
 * `asked`, which keys the query, and editing the field empties `asked` again, so a question
 * doesn't outlive its identifier. `submit` checks these stages in order and repeats the lookup if
 * it has no definite result. After a success the user name and the message wait in `done` until a
 * timer leads to the login with them.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowLeft } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { Link, useNavigate, useSearchParams } from 'react-router'
import { SupportLink } from '@/core/links/SupportLink'
import { isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { RESET_TEMPORARY_PASSWORD } from '@/core/settings'
import { useWrite } from '@/core/writes/useWrite'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'
import { Emblem, EntryFrame } from './entry/EntryFrame'
import planet from './entry/planet.webp'
import { accountQueries, type ResetMethod } from './queries'
import { loginLink } from './register/registration'

const METHODS = {
  telegram: {
    name: 'ID de Telegram',
    placeholder: 'Ej: 123456789',
    hint: 'El ID numérico de tu cuenta de Telegram',
  },
  email: {
    name: 'Email',
    placeholder: 'maria@ejemplo.com',
    hint: 'El email con el que te registraste',
  },
}
/**
 * Shorter than the time the toasts get: the page is left after 3 seconds, while they are set to
 * last 10, so that the user name can still be read at the login.
 */
const TIME_TO_READ_MS = 3000
const TIME_TO_NOTE_MS = 10_000

/** Resets a forgotten password by the answer to the account's question. */
export function ResetPasswordPage() {
  const navigate = useNavigate()
  const [params] = useSearchParams()
  const isAddingAccount = params.get('switch_account') === '1'
  const signInPath = loginLink(null, params.get('next') ?? undefined, isAddingAccount)
  const [method, setMethod] = useState<ResetMethod>('telegram')
  const [typed, setTyped] = useState('')
  /** The identifier whose question was asked for. Editing the field empties it. */
  const [asked, setAsked] = useState('')
  const [answer, setAnswer] = useState('')
  // Set only after a successful reset. It starts the timer below and travels to the login as
  // navigation state.
  const [done, setDone] = useState<{ username: string; notice: string }>()

  const identifier = method === 'email' ? typed.trim().toLowerCase() : typed.trim()
  // Keyed by the identifier, so that a late answer about another one doesn't show here.
  const lookup = useQuery(accountQueries.securityQuestion(method, asked))
  // False as well while nothing has been loaded or after a failed lookup, so the answer field
  // stays disabled until the server has confirmed an answer.
  const hasAnswer = lookup.data?.has_security_answer === true
  const question = lookup.data?.security_question ?? ''
  /** After a lost connection it isn't known whether there is a question. */
  const wasAnswered =
    lookup.isFetched && !isOutcomeUnknown(lookup.error) && statusOf(lookup.error) !== 429

  // Runs when the field loses the focus, and again from `submit`. An empty identifier is not
  // looked up.
  const lookUp = () => {
    if (!identifier) return
    setAsked(identifier)
    // Setting the same `asked` again changes no key and so starts no request. A failed lookup of
    // the same identifier therefore has to be repeated by hand.
    if (identifier === asked && lookup.isError) void lookup.refetch()
  }
  // Sends the identifier as the field holds it now. It belongs to the question on screen, because
  // each edit of the field empties `asked`.
  const reset = useWrite({
    send: () =>
      http.post<{ message: string; username: string }>('/api/auth/reset-password-request', {
        method,
        identifier,
        security_answer: answer,
      }),
    refreshes: { nothingBecause: 'nobody is signed in yet' },
    failure: 'Error al resetear clave',
    onSuccess: ({ message, username }) => {
      // The messages name the user name to sign in with, which is also filled in there.
      toast.success(`✅ ${message}`, { duration: TIME_TO_NOTE_MS })
      toast.success(`Usuario: ${username}`, { duration: TIME_TO_NOTE_MS })
      // Kept in state, because the navigation happens later, in the timer, and needs both values.
      setDone({ username, notice: message })
    },
    // The answer has to be typed again after a failure. Until then `submit` stops at its check for
    // an empty answer.
    onFailure: () => setAnswer(''),
  })
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // The checks go from the first field to the last, and only the first problem is reported. The
    // request runs when none is left.
    if (!identifier) toast.error(`Por favor ingresa tu ${METHODS[method].name}`)
    else if (lookup.isFetching || !wasAnswered) {
      // Reached, for example, by pressing Enter in the identifier field, which starts no lookup by
      // itself because the focus stays there. Also reached after a lost connection or a 429, where
      // this call tries the lookup again.
      lookUp()
      toast.error('Primero valida tu identificador para cargar tu pregunta de seguridad')
    } else if (!hasAnswer) {
      // A lookup that failed with a known outcome other than 429 ends here too: it counts as
      // answered, but brought no security answer.
      toast.error(
        'No hay respuesta de seguridad configurada para este usuario. Contacta a soporte.',
      )
    } else if (!answer.trim()) toast.error('Por favor ingresa tu respuesta de seguridad')
    else void reset.run()
  }

  // With null the timer is off. Once `done` is set, the page is left after 3 seconds without a
  // further click.
  useTimeout(done ? TIME_TO_READ_MS : null, () => void navigate(signInPath, { state: done }), done)

  return (
    <EntryFrame still={planet}>
      <header className="text-center">
        <Emblem />
        <h1 className="mt-4 text-title">Reinicio de Clave</h1>
        <p className="mt-1 text-white/80">
          Recupera el acceso a tu cuenta con tu respuesta de seguridad
        </p>
      </header>
      <Card className="p-6 text-ink">
        <form onSubmit={submit} className="grid gap-4">
          <SegmentedChoice
            label="Método de recuperación"
            value={method}
            onChange={(chosen) => {
              // All the rest is emptied with the method. Otherwise a Telegram ID such as 123456789
              // would stay in `asked` and be looked up as an e-mail.
              setMethod(chosen)
              setTyped('')
              setAsked('')
              setAnswer('')
            }}
            options={[
              { value: 'telegram', label: 'ID Telegram' },
              { value: 'email', label: 'Email' },
            ]}
          />
          <TextField
            required
            type={method === 'email' ? 'email' : 'text'}
            inputMode={method === 'email' ? 'email' : 'numeric'}
            label={METHODS[method].name}
            placeholder={METHODS[method].placeholder}
            hint={METHODS[method].hint}
            value={typed}
            onChange={(text) => {
              setTyped(text)
              // Hides the old question at once. Because `asked` is empty now, even retyping the
              // same identifier counts as a new lookup on blur.
              setAsked('')
            }}
            onBlur={lookUp}
          />
          <TextArea
            readOnly
            rows={2}
            className="[&_textarea]:resize-none"
            label="Pregunta de Seguridad"
            placeholder={
              wasAnswered
                ? 'No hay pregunta de seguridad configurada'
                : 'Ingresa tu identificador para ver tu pregunta'
            }
            value={lookup.isFetching ? 'Cargando...' : question}
            onChange={() => undefined}
          />
          <TextField
            required
            disabled={!hasAnswer || lookup.isFetching}
            autoComplete="off"
            label="Respuesta de Seguridad"
            placeholder="Ingresa tu respuesta secreta"
            hint="La respuesta que configuraste al registrarte"
            value={answer}
            onChange={setAnswer}
          />
          <Notice title="Información importante">
            Si la respuesta es correcta, tu clave se reseteará a{' '}
            {RESET_TEMPORARY_PASSWORD ? <b>{RESET_TEMPORARY_PASSWORD}</b> : 'una clave temporal'}.
            Al entrar elegirás una nueva, con un código que te llega por Telegram o Email.
          </Notice>
          <div className="flex flex-wrap gap-3 *:last:grow">
            <Button look="quiet" icon={<ArrowLeft />} onClick={() => void navigate(signInPath)}>
              Volver
            </Button>
            <Button type="submit" isBusy={reset.isRunning}>
              {reset.isRunning ? 'Procesando...' : 'Reiniciar Clave'}
            </Button>
          </div>
        </form>
      </Card>
      <footer className="grid gap-3 text-center">
        <p>
          ¿Tienes un teléfono vinculado?{' '}
          <Link to={signInPath} className="font-semibold underline">
            Entra con él y un código por SMS.
          </Link>
        </p>
        <p>
          ¿No configuraste una respuesta de seguridad? <SupportLink />
        </p>
      </footer>
    </EntryFrame>
  )
}
