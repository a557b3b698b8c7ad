/*
 * Renders a fixed information page whose wording lives in this code, in arrays and markup, so a
 * change in the role's rules has to be made in these texts by hand. Only two things vary:
 * `Opening` addresses the signed-in user by name, and `Header` passes the `next` parameter of the
 * address on to its account links. The arrays are mapped to cards and numbered steps, and `Points`
 * draws the ticked lists for both `Opening` and `Advice`. No commission figures are requested
 * here.
 */
import { Activity, Banknote, Check, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { SupportLink } from '@/core/links/SupportLink'
import { useAuth } from '@/core/session/session'
import { Badge, Notice } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'

/** Explains the promoter role "Ruvo" to anybody, signed in or not. */
export function RuvoInfoPage() {
  // `Header` stands outside `main`, so that assistive technology can skip the account links and go
  // straight to the content.
  return (
    <div className="mx-auto grid max-w-5xl gap-8 px-4 pb-12 sm:px-6">
      <Header />
      <main className="grid gap-10">
        <Opening />
        <WaysToEarn />
        <WhereToLook />
        <Advice />
      </main>
    </div>
  )
}

/**
 * Does not look at the session, so the links to sign in and register also show to somebody who is
 * already signed in.
 */
function Header() {
  // `get` returns null for a missing parameter, and `??` turns that into undefined, as if no
  // argument were given. An empty `?next=` is not null and is passed on as an empty string. Both
  // links receive the same value, so it is not lost when a visitor chooses to register instead of
  // signing in.
  const next = useSearchParams()[0].get('next') ?? undefined
  return (
    <header className="flex flex-wrap items-center justify-between gap-x-6 gap-y-3 pt-4">
      <Link to={paths.home} className="flex min-h-11 items-center gap-3 text-section">
        <img src="/logo.svg" alt="" className="size-9" />
        TARVOQOR
      </Link>
      <nav aria-label="Cuenta" className="flex gap-2 max-sm:w-full max-sm:*:flex-auto">
        <Link to={paths.login(next)} className={buttonClass({ look: 'quiet' })}>
          Iniciar Sesión
        </Link>
        <Link to={paths.register(next)} className={buttonClass()}>
          Registrarse Gratis
        </Link>
      </nav>
    </header>
  )
}

function Opening() {
  const { user } = useAuth()
  // `||` also skips an empty name, which `??` would keep. A user with an empty `display_name` and
  // the username "ana" is addressed as "ana", and a visitor without a session as "Ruvo". The
  // sentence below starts with this name, so without the last fallback it could begin with a bare
  // comma.
  const name = user?.display_name || user?.username || 'Ruvo'
  return (
    <Card className="grid items-center gap-6 p-6 sm:p-8 lg:grid-cols-[3fr_2fr]">
      <div className="grid justify-items-start gap-4">
        <Badge tone="accent">🧑 🚀 ruvo</Badge>
        <h1 className="text-title text-balance">Rol Ruvo · Comisiones por hacer crecer TarvoQOR</h1>
        <p className="text-soft">
          {name}, este rol premia a quienes traen más personas a TarvoQOR: cada vez que tu comunidad
          mueve Fuegos, recibes una parte de las comisiones de la plataforma.
        </p>
      </div>
      <div className="rounded-field bg-raised p-5">
        <h2 className="mb-3 text-section">Resumen rápido</h2>
        <Points
          texts={[
            'Ganas comisiones cuando las personas retiran o mueven Fuegos.',
            'Tienes un panel propio para seguir tus cifras.',
            'Todo se maneja desde tu perfil.',
          ]}
        />
      </div>
    </Card>
  )
}

/**
 * `Icon` has a capital letter because JSX takes a lower-case tag for an HTML element. The title
 * serves as the React key, so no two entries may share one. Three entries fill the three columns
 * of the grid; a fourth would start a second row.
 */
const WAYS = [
  {
    title: 'Comisión por retiros',
    Icon: Banknote,
    text: 'Los usuarios pagan una comisión cuando retiran o canjean desde su billetera. Una parte de ella es para ti.',
  },
  {
    title: 'Tu propia actividad',
    Icon: Activity,
    text: 'Una fracción de las comisiones de tus propios retiros y de tu uso también cuenta, como comisión base.',
  },
  {
    title: 'Tu comunidad',
    Icon: Users,
    text: 'Recibes una parte de las comisiones que generan las cuentas que entraron con tu link.',
  },
]

/**
 * The icons are hidden from screen readers, as the title beside each already carries the meaning.
 */
const WaysToEarn = () => (
  <div className="grid gap-3 sm:grid-cols-3">
    {WAYS.map(({ title, Icon, text }) => (
      <Card key={title} className="p-5">
        <Icon aria-hidden className="mb-3 size-6 text-accent" />
        <h2 className="text-section">{title}</h2>
        <p className="mt-1 text-soft">{text}</p>
      </Card>
    ))}
  </div>
)

/**
 * The order counts, because `WhereToLook` numbers the entries by their position. The first is an
 * element rather than a string, so that it can contain a link; it needs no key of its own, since
 * each entry is rendered alone inside a keyed `li`.
 */
const STEPS = [
  <>
    Para ser Ruvo, escribe a <SupportLink>soporte</SupportLink>: el equipo activa tu rol.
  </>,
  'Luego abre el menú principal y entra en "Perfil".',
  'Tus roles están arriba, debajo de tus Monedas y Fuegos.',
  'Toca "🧑‍🚀 ruvo": te lleva a tu Panel Ruvo.',
]

/**
 * The position works as a key because `STEPS` never changes. The visible number is `index + 1`, so
 * the entry at index 0 shows 1. It is hidden from screen readers, as the ordered list already
 * conveys the sequence.
 */
const WhereToLook = () => (
  <section>
    <h2 className="text-section">¿Dónde veo mi menú y panel Ruvo?</h2>
    <p className="mt-1 text-soft">
      Todo lo del rol vive en tu perfil: sin otra página y sin salir de la mini-app.
    </p>
    <ol className="mt-4 grid gap-3 sm:grid-cols-2">
      {STEPS.map((step, index) => (
        <li key={index} className="flex items-center gap-4 rounded-card bg-raised p-4">
          <span
            aria-hidden
            className="tint grid size-9 shrink-0 place-items-center rounded-full font-bold text-accent"
          >
            {index + 1}
          </span>
          <span>{step}</span>
        </li>
      ))}
    </ol>
  </section>
)

/**
 * The two cards keep their own heights, because `items-start` stops the grid from stretching the
 * shorter one. In the text with the support link, `{' '}` keeps the space before the link, which
 * JSX would drop at the line break. The link to the profile only looks like a button: it remains
 * an anchor that can be opened in a new tab, and it is hidden below the `lg` width.
 */
const Advice = () => (
  <div className="grid items-start gap-3 lg:grid-cols-2">
    <Card className="p-5">
      <h2 className="mb-3 text-section">Buenas prácticas para un buen Ruvo</h2>
      <Points
        texts={[
          'Explica cómo funciona TarvoQOR y los riesgos de los juegos.',
          'No prometas ganancias fijas ni seguras: la comisión depende de la actividad real.',
          'Comparte tu link solo con personas que de verdad quieran usar la plataforma.',
          'Acompaña a tus invitados en sus primeros pasos.',
        ]}
      />
    </Card>
    <Card className="grid gap-4 p-5">
      <div>
        <h2 className="mb-3 text-section">Detalles importantes</h2>
        <Points
          texts={[
            'Las comisiones se calculan solas, según las reglas de la plataforma.',
            'El detalle de operaciones y montos está en tu Panel Ruvo.',
            'El equipo de TarvoQOR asigna el rol a mano: no se compra ni se vende.',
            <>
              Si pierdes el acceso o ves algo raro en tus comisiones, escribe a{' '}
              <SupportLink>soporte</SupportLink>.
            </>,
          ]}
        />
      </div>
      <Notice>
        Esta página es solo informativa. Los datos reales de comisiones siempre se ven dentro del
        Panel Ruvo.
      </Notice>
      <Link to={paths.profile} className={`${buttonClass({ look: 'quiet' })} max-lg:hidden`}>
        Ir a Perfil
      </Link>
    </Card>
  </div>
)

/**
 * Takes nodes rather than strings, so that an entry may contain a link. Such an entry cannot serve
 * as a key, hence the position, which suits the fixed lists passed here; if entries were
 * reordered, React would match them by place. `Opening` can use this constant although it is
 * defined further down, because components run only at rendering, after the whole module has been
 * evaluated.
 */
const Points = ({ texts }: { texts: ReactNode[] }) => (
  <ul className="grid gap-2.5">
    {texts.map((text, place) => (
      <li key={place} className="flex gap-3 text-soft">
        <Check aria-hidden className="mt-0.5 size-5 shrink-0 text-good" />
        <span>{text}</span>
      </li>
    ))}
  </ul>
)
