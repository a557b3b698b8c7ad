/*
 * Draws a raffle's public page: details and sales figures, the board, and a bar at the bottom that
 * invites to take part. One callback, takePart, joins them: the bar's button, two of the tiles and
 * the board's numbers get it, and it leads a signed-in user to the room and anyone else to the
 * sign-in prompt. Once the raffle is over the callback is undefined, and the bar shows the status
 * instead. The dialogs load as a separate part, but their pile lives in the page.
 */
import { ExternalLink, Gift, Users } from 'lucide-react'
import { Suspense } from 'react'
import { Link, useNavigate } from 'react-router'
import { formatCount, formatDateTime, formatShortAmount, wordFor } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { Button, buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Figures } from '@/ui/Figures'
import { numberStates } from '../board/numberStates'
import { RaffleNumberGrid } from '../board/RaffleNumberGrid'
import { sourceOf } from '../cards/pictures'
import { SalesProgress } from '../cards/SalesProgress'
import { RAFFLE_STATUS_LABELS } from '../constants'
import type { PublicRaffleView } from '../records'
import { brandOf } from './brand'
import type { PublicOpenings } from './PublicDialogs'

/** Loaded once the page is there. */
const PublicDialogs = lazyPart(() => import('./PublicDialogs').then((m) => m.PublicDialogs))

/**
 * Serves a view without stats: the tiles read 0 and the board gets a total of 0 numbers.
 */
const NO_STATS = { totalNumbers: 0, soldNumbers: 0, availableNumbers: 0, progress: 0 }

/**
 * The company without its missing case, for the parts that are drawn only when there is one.
 */
type Company = NonNullable<PublicRaffleView['company']>

export function SharedRaffle({ view }: { view: PublicRaffleView }) {
  const { raffle, company, numbers } = view
  const stats = view.stats ?? NO_STATS
  const { user } = useAuth()
  const navigate = useNavigate()
  const dialogs = useDialogPile<PublicOpenings>()
  // Also runs for a raffle without a company, so brandOf has to accept a missing one.
  const brand = brandOf(company)
  // As a value of its own it stays the same when a dialog opens, so the board isn't drawn again.
  const { open } = dialogs
  // Where takePart leads a signed-in user, and also the target of "Ver la rifa" once the raffle is
  // over.
  const room = paths.raffle(raffle.code)
  // Other statuses, such as pending, still let visitors take part from here.
  const isOver = raffle.status === 'finished' || raffle.status === 'cancelled'
  // Undefined rather than a function that does nothing, because Tiles tests it to choose between a
  // button and plain text. `void` discards what navigate returns, which may be a promise.
  const takePart = isOver ? undefined : () => (user ? void navigate(room) : open('signIn'))

  // The Suspense at the end has no fallback and wraps only the dialogs, so the rest of the page
  // stays in place while they load.
  return (
    <main className="flex min-h-dvh flex-col" style={brand.page}>
      {/* The details come before the board: below a thousand numbers they are out of reach. */}
      <div className="site-column grid grow grid-cols-1 content-start items-start gap-x-8 gap-y-5 py-5 lg:grid-cols-[24rem_minmax(0,1fr)] lg:py-10">
        <div className="grid grid-cols-1 gap-4">
          {company && <CompanyHeader company={company} />}
          <header className="wrap-anywhere">
            <h1 className="text-title lg:text-figure">{raffle.name}</h1>
            {raffle.description && <p className="mt-1 text-soft">{raffle.description}</p>}
          </header>
          <Card className="grid gap-3 px-3!">
            <Tiles stats={stats} onTakePart={takePart} />
            <SalesProgress
              sold={stats.soldNumbers}
              available={stats.availableNumbers}
              progress={stats.progress}
              fill={brand.bar}
            />
          </Card>
          <Details raffle={raffle} />
          <div className="flex flex-wrap gap-2 *:flex-1 *:px-3">
            {(raffle.prizeImageBase64 || raffle.prizeMeta) && (
              <Button look="quiet" icon={<Gift />} onClick={() => dialogs.open('prize')}>
                Ver Premio
              </Button>
            )}
            <Button look="quiet" icon={<Users />} onClick={() => dialogs.open('participants')}>
              Participantes
            </Button>
          </div>
        </div>
        <RaffleNumberGrid
          states={numberStates(stats.totalNumbers, numbers ?? [])}
          onNumberClick={takePart}
        />
      </div>

      <div className="sticky bottom-0 grid justify-items-center gap-1 border-t border-line bg-panel px-4 pt-3 pb-[max(0.5rem,env(safe-area-inset-bottom))] text-note">
        {isOver ? (
          <>
            <p className="py-1 text-body font-semibold">{RAFFLE_STATUS_LABELS[raffle.status]}</p>
            {user && (
              <Link to={room} className={`${buttonClass({ look: 'quiet' })} text-body`}>
                Ver la rifa
              </Link>
            )}
          </>
        ) : (
          <>
            <Button isWide className="max-w-sm" style={brand.button} onClick={takePart}>
              <span className="text-[1.1875rem] font-bold">Participar en la Rifa</span>
            </Button>
            <p className="text-soft">Inicia sesión o regístrate para comprar tus números</p>
          </>
        )}
        {company && <CompanySite company={company} />}
      </div>

      <Suspense>
        <PublicDialogs raffle={raffle} dialogs={dialogs} />
      </Suspense>
    </main>
  )
}

/**
 * Shown above the raffle's name. The company's name takes its style from the brand, as the page,
 * the bar and the button do.
 */
function CompanyHeader({ company }: { company: Company }) {
  const { name, rif, logoBase64, logoUrl } = company
  // An embedded picture wins over logoUrl. If neither gives a source, the image is left out and
  // the name stands alone.
  const logo = logoBase64 ? sourceOf(logoBase64) : mediaUrl(logoUrl)
  return (
    <div className="flex items-center gap-3">
      {logo && (
        <img
          src={logo}
          alt={name || 'Logo de empresa'}
          className="size-16 shrink-0 rounded-card object-contain"
        />
      )}
      <p className="grid wrap-anywhere">
        <span className="text-[1.1875rem] font-extrabold" style={brandOf(company).name}>
          {name}
        </span>
        {rif && <span className="text-note text-soft">RIF: {rif}</span>}
      </p>
    </div>
  )
}

/**
 * Draws nothing when safeHref gives no address back. The link opens a new tab, and `noopener`
 * keeps the page there from reaching this one through window.opener.
 */
function CompanySite({ company }: { company: Company }) {
  const href = safeHref(company.websiteUrl)
  return (
    href && (
      <a
        href={href}
        target="_blank"
        rel="noopener noreferrer"
        className="flex min-h-8 items-center gap-1.5 font-semibold text-accent hover:underline"
      >
        Visitar sitio web de {company.name} <ExternalLink className="size-3.5 shrink-0" />
      </a>
    )
  )
}

/**
 * With onTakePart, "Progreso" and "Disponibles" become buttons; the other two tiles stay plain
 * text. Without it all four are text, so a raffle that is over has nothing to press here.
 */
function Tiles({
  stats,
  onTakePart,
}: Pick<PublicRaffleView, 'stats'> & { onTakePart: (() => void) | undefined }) {
  // Progress may be missing and then reads "0%".
  const tiles = [
    { label: 'Total Números', value: formatCount(stats.totalNumbers) },
    { label: 'Vendidos', value: formatCount(stats.soldNumbers), colour: 'text-good' },
    { label: 'Progreso', value: `${stats.progress ?? 0}%`, onPress: onTakePart },
    { label: 'Disponibles', value: formatCount(stats.availableNumbers), onPress: onTakePart },
  ]
  return (
    <div className="grid grid-cols-4 text-center">
      {tiles.map(({ label, value, colour, onPress }) => {
        // The tag follows from the callback, so that a tile can be reached by keyboard just when
        // pressing it does something. For a paragraph `type` is undefined, and React leaves the
        // attribute out.
        const Tile = onPress ? 'button' : 'p'
        return (
          <Tile key={label} type={onPress && 'button'} onClick={onPress} className="grid">
            <span className="text-[0.6875rem] text-soft sm:text-note">{label}</span>
            <span className={cx('text-[1.375rem] font-extrabold', colour)}>{value}</span>
          </Tile>
        )
      })}
    </div>
  )
}

/**
 * A winner's numbers, without names. Buyers without an account have only this page, and know their
 * numbers.
 */
function winningNumbersOf({ prizeMeta, winnerNumber }: PublicRaffleView['raffle']): string[] {
  const winners = prizeMeta?.winners ?? []
  if (winners.length > 1) {
    // The place comes from the order of the list: winners with 12 and with no number give "1°
    // lugar: 12" and "2° lugar: —". It also keeps the texts distinct, which matters because
    // Details uses them as React keys.
    return winners.map(({ winningNumber }, index) => `${index + 1}° lugar: ${winningNumber ?? '—'}`)
  }
  // With one winner or none in the list, winnerNumber fills in for a missing winningNumber. If
  // that is missing too, the empty list makes Details leave the row out.
  const only = winners[0]?.winningNumber ?? winnerNumber
  return only ? [String(only)] : []
}

/**
 * Rows that don't apply are spread in as empty arrays, so they are absent instead of blank. A
 * prize raffle has no price row, and only the mode "fires" ends with the pot as its total.
 */
function Details({ raffle }: Pick<PublicRaffleView, 'raffle'>) {
  const { hostUsername, status, mode, entryPriceFire, entryPriceCoin, potFires } = raffle
  // Fires come first: a raffle without entryPriceFire but with an entryPriceCoin of 50 shows its
  // price in coins.
  const price = entryPriceFire
    ? `${formatShortAmount(entryPriceFire)} 🔥`
    : `${formatShortAmount(entryPriceCoin)} 🪙`
  const pot = `${formatShortAmount(potFires)} 🔥`
  // False for a cancelled raffle, which has no draw to announce; the row is also dropped when
  // formatDateTime gives an empty result.
  const drawAt = status !== 'cancelled' && formatDateTime(raffle.scheduledDrawAt)
  const winning = winningNumbersOf(raffle)
  return (
    <section className="grid gap-2">
      <h2 className="text-section">Información de la Rifa</h2>
      <Figures
        figures={[
          { label: 'Organizador', value: hostUsername },
          { label: 'Estado', value: status === 'active' ? 'Activa' : status },
          ...(drawAt ? [{ label: 'Sorteo', value: drawAt }] : []),
          ...(winning.length > 0
            ? [
                {
                  label: wordFor(winning.length, 'Número ganador', 'Números ganadores'),
                  value: winning.map((text) => (
                    <b key={text} className="block">
                      {text}
                    </b>
                  )),
                },
              ]
            : []),
          ...(mode === 'prize' ? [] : [{ label: 'Precio por Número', value: price }]),
          ...(mode === 'fires' ? [{ label: 'Acumulado', value: pot, isTotal: true }] : []),
        ]}
      />
    </section>
  )
}
