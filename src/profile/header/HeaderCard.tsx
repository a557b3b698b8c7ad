/*
 * Shows who the user is, two balances that lead to the wallet, the tours, the roles and a settings
 * panel that folds out. Name, picture, verification and roles come from the `user` prop, the
 * balances from their own hook. The verification badge has three outcomes: a level of 1 or more is
 * verified, exactly 0 gives a button that calls `onVerify`, and a missing level shows neither.
 * Balance and Role are small links that get what they need from the card.
 */
import { Settings, ShieldAlert, ShieldCheck, UserRound } from 'lucide-react'
import { useState } from 'react'
import { Link, useSearchParams } from 'react-router'
import { formatAmount } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { useBalance } from '@/core/money/balance'
import { lazyPart } from '@/core/screens/lazyPart'
import type { User } from '@/core/session/user'
import { APP_VERSION } from '@/core/settings'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { LateSection } from '../page/LateSection'
import { Tours } from './Tours'

/**
 * Asked for through LateSection, by the gear button's state.
 */
const SettingsPanel = lazyPart(() => import('./SettingsPanel').then((m) => m.SettingsPanel))
/**
 * Depends on the address alone: it is shown while the query has greenTarget=pay.
 */
const QrLinkBox = lazyPart(() => import('./QrLinkBox').then((m) => m.QrLinkBox))

/** Makes a badge high enough for a finger. */
const PRESSABLE = 'relative rounded-full after:absolute after:inset-x-0 after:-inset-y-2.5'

/** The user's name and balances at a glance. All of it comes with the session. */
export function HeaderCard({ user, onVerify }: { user: User; onVerify: () => void }) {
  const [params] = useSearchParams()
  // Drives both the panel and the button's aria-expanded, so the two can't disagree. It starts
  // closed at each mounting.
  const [showsSettings, setShowsSettings] = useState(false)
  const balance = useBalance()
  // With `||` an empty display name falls back to the username too, which `??` would not do.
  const name = user.display_name || user.username

  return (
    <Card className="grid grid-cols-1 gap-4 bg-linear-to-b from-accent/12 to-transparent to-[9rem]">
      <div className="flex flex-wrap items-center gap-3.5">
        <Avatar
          name={name}
          src={mediaUrl(user.avatar_url)}
          fallback={<UserRound className="size-8" />}
          className="size-17 border-2 border-accent/40"
        />
        {/* With large letters this stands below the picture. */}
        <div className="min-w-0 flex-1 basis-32">
          <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
            <h1 className="text-title wrap-anywhere">{name}</h1>
            {(user.kyc_level ?? 0) >= 1 && (
              <Badge tone="good">
                <ShieldCheck className="size-3.5" />
                Verificado
              </Badge>
            )}
            {user.kyc_level === 0 && (
              <button type="button" className={PRESSABLE} onClick={onVerify}>
                <Badge tone="warning">
                  <ShieldAlert className="size-3.5" />
                  Sin verificar
                </Badge>
              </button>
            )}
          </div>
          <p className="truncate text-soft">
            @{user.username}
            {APP_VERSION && <span className="text-faint"> · v{APP_VERSION}</span>}
          </p>
        </div>
      </div>

      <div className="@container flex flex-wrap gap-2">
        <Balance
          label="Monedas"
          sign="🪙"
          amount={balance.coins}
          colour="text-coin"
          title="Ver/Comprar experiencia"
          to={paths.wallet({ open: 'buy_experience' })}
        />
        <Balance
          label="Fuegos"
          sign="🔥"
          amount={balance.fires}
          colour="text-fire"
          title="Ver historial de fuegos"
          to={paths.wallet({ tab: 'fires' })}
          data-tutorial-target="profile-fires-balance"
        />
      </div>
      <LateSection isShown={params.get('greenTarget') === 'pay'}>
        <QrLinkBox />
      </LateSection>

      <Tours />

      <div className="flex items-center justify-between gap-2">
        <div className="flex flex-wrap gap-2">
          {user.roles.map((role) => (
            <Role key={role} role={role} />
          ))}
        </div>
        <IconButton
          label="Configuración de perfil"
          icon={<Settings />}
          aria-expanded={showsSettings}
          onClick={() => setShowsSettings(!showsSettings)}
        />
      </div>
      <LateSection isShown={showsSettings}>
        <SettingsPanel userId={user.id} />
      </LateSection>
    </Card>
  )
}

/**
 * One balance as a link. Whatever isn't taken out by name here goes on to the Link through `link`:
 * `title`, `to` and also data-tutorial-target, which isn't in the type below because TypeScript
 * lets hyphenated attributes pass in JSX. Taking such a prop out of the spread would lose the
 * tutorial's mark.
 */
function Balance({
  label,
  sign,
  amount,
  colour,
  ...link
}: {
  label: string
  /**
   * Hidden from screen readers, so the label alone has to say which balance it is.
   */
  sign: string
  amount: unknown
  /**
   * A whole class name such as `text-coin`. Tailwind finds classes by reading the source, so one
   * pieced together from parts would get no style.
   */
  colour: string
  title: string
  to: string
}) {
  const figure = formatAmount(amount)
  return (
    <Link
      {...link}
      // The dialog lies over this page, so it replaces the entry in the history: Back leaves the page.
      replace
      className="grid flex-1 gap-0.5 rounded-field border border-line/50 bg-raised p-3.5 transition-colors duration-150 hover:border-faint"
    >
      <span className="flex flex-wrap justify-between text-note font-medium text-soft">
        {label}
        <span aria-hidden>{sign}</span>
      </span>
      <span
        className={cx('leading-8 font-extrabold tracking-tight', colour)}
        // A long figure gets smaller digits, and is never cut.
        style={{ fontSize: `min(var(--text-title), ${70 / figure.length}cqw)` }}
      >
        {figure}
      </span>
    </Link>
  )
}

/**
 * Shared by the two roles that lead to the same panel; only their signs differ.
 */
const ADMIN_PANEL = { to: paths.admin, title: 'Ir al Panel Admin' }
/**
 * Keys are matched exactly, upper and lower case included. A role that gets a panel of its own
 * needs an entry here and nothing else in this card.
 */
const ROLES_WITH_PANEL = new Map([
  ['mavo', { sign: '👑', ...ADMIN_PANEL }],
  ['admin', { sign: '⚙️', ...ADMIN_PANEL }],
  ['ruvo', { sign: '🧑‍🚀', to: paths.promoter, title: 'Ir al Panel Ruvo' }],
])

/**
 * A role with an entry in the map becomes a link to its panel, made high enough to press. Any
 * other role, even one unknown to this code, stays a plain badge with its raw name.
 */
function Role({ role }: { role: string }) {
  const panel = ROLES_WITH_PANEL.get(role)
  if (!panel) return <Badge>👤 {role}</Badge>
  return (
    <Link to={panel.to} title={panel.title} className={cx(PRESSABLE, 'flex')}>
      <Badge tone="accent">
        {panel.sign} {role}
      </Badge>
    </Link>
  )
}
