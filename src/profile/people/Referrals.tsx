/*
 * Shows the user's referral link, their leader, the taps of the last day, their commissions and
 * the number of people they invited. It all comes from one polled query, whose summary is split
 * among the child components. Two dialogs, the printable card and the list of people, open through
 * a shared dialog pile and get their data from the same summary, so they load no referral data
 * themselves.
 */
import { useQuery } from '@tanstack/react-query'
import { IdCard, Users } from 'lucide-react'
import { countOf, formatAmount } from '@/core/format'
import { toCents } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { User } from '@/core/session/user'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Figures } from '@/ui/Figures'
import { ProfileSection } from '../page/ProfileSection'
import { profileQueries } from '../queries'
import type { ReferralSummary } from '../records'
import { Leader } from './Leader'
import { LinkToCopy } from './LinkToCopy'

/**
 * Both dialogs come by dynamic import, which keeps their modules, and the PDF and QR code the card
 * needs, out of this module's static imports.
 */
const ReferralCardModal = lazyPart(() =>
  import('./ReferralCardModal').then((m) => m.ReferralCardModal),
)
const ReferralsModal = lazyPart(() => import('./ReferralsModal').then((m) => m.ReferralsModal))

/** The user's place in the referral programme: who invited them, and whom they have invited. */
export function Referrals({ user }: { user: User }) {
  // The void types say that neither dialog is opened with data of its own; both take their props
  // from this render.
  const dialogs = useDialogPile<{ card: void; people: void }>()
  const { data: summary, isError } = useQuery(profileQueries.referrals(user.id))
  // Nothing is drawn until a first answer has arrived, even if that first read fails. Once there
  // is a summary, a failed refresh leaves it in place and the error notice appears below it.
  if (!summary) return null
  const link = summary.referral_link
  const people = summary.referrals ?? []
  // Missing counts become 0, so a summary without taps leaves the leader's button enabled. One
  // sent tap is enough to disable it.
  const { sent = 0, received = 0 } = summary.taps_last_24h ?? {}

  // The warning needs an explicit false: a summary that does not mention the setting shows none.
  // The card button exists only beside a link.
  return (
    <ProfileSection icon={<Users />} title="Referidos">
      {summary.user?.referrals_enabled === false && (
        <Notice tone="warning">
          Tienes los referidos desactivados. No generarás nuevas comisiones por ahora.
        </Notice>
      )}
      <Card className="grid grid-cols-1 gap-x-8 gap-y-4 sm:grid-cols-2">
        {link && (
          <div className="col-span-full grid grid-cols-1 items-end gap-2 sm:grid-cols-[minmax(0,1fr)_auto]">
            <LinkToCopy
              label="Tu link de invitación"
              link={link}
              success="Link de referido copiado"
            />
            <Button look="quiet" icon={<IdCard />} onClick={() => dialogs.open('card')}>
              Carnet QR
            </Button>
          </div>
        )}
        <div className="grid grid-cols-1 content-start gap-4">
          <Leader leader={summary.referrer} hasTapped={sent > 0} />
          <p className="flex flex-wrap items-baseline gap-x-3 rounded-field bg-raised px-4 py-3 text-note text-soft [&_b]:text-body [&_b]:text-ink">
            <span className="flex-1 whitespace-nowrap">Actividad de taps (24h)</span>
            <span className="whitespace-nowrap">
              Enviados <b className="mr-2">{sent}</b> Recibidos <b>{received}</b>
            </span>
          </p>
        </div>
        <div className="grid grid-cols-1 content-start gap-4">
          <Commissions rows={summary.commissions ?? []} />
          <div className="flex items-center justify-between gap-3">
            <div>
              <h3 className="text-note font-medium text-soft">Mis referidos directos</h3>
              <p className="font-semibold">{countOf(people.length, 'usuario')}</p>
            </div>
            <Button
              look="quiet"
              size="small"
              disabled={people.length === 0}
              onClick={() => dialogs.open('people')}
            >
              Ver detalle
            </Button>
          </div>
        </div>
      </Card>
      {isError && <Notice tone="bad">Error al cargar tus datos de referidos.</Notice>}

      <PiledDialog of={dialogs} name="card">
        {(control) => <ReferralCardModal {...control} user={user} referralLink={link ?? ''} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="people">
        {(control) => <ReferralsModal {...control} people={people} />}
      </PiledDialog>
    </ProfileSection>
  )
}

/**
 * A currency not listed here appears under the name the back end gives it.
 */
const CURRENCIES = new Map([
  ['fires', 'Fuegos'],
  ['coins', 'Monedas'],
])

function Commissions({ rows }: { rows: NonNullable<ReferralSummary['commissions']> }) {
  const figures = rows.map(({ currency, total }) => ({
    label: CURRENCIES.get(currency) ?? currency,
    value: formatAmount(total),
  }))
  // Adding in cents avoids the drift of fractions: 0.1 and 0.2 become 10 and 20, which give 0.3,
  // while adding them directly gives 0.30000000000000004.
  const sum = rows.reduce((cents, { total }) => cents + toCents(total), 0) / 100
  return (
    <div className="grid gap-1.5">
      <h3 className="text-note font-medium text-soft">Mis comisiones</h3>
      {rows.length === 0 ? (
        <p className="text-soft">Aún no tienes comisiones generadas.</p>
      ) : (
        <Figures
          figures={[...figures, { label: 'Total', value: formatAmount(sum), isTotal: true }]}
        />
      )}
    </div>
  )
}
