/*
 * Shows a store's main figures, its public link, its wallet and any warning about its
 * subscription. The store, its categories and the access rights come from the dashboard, while the
 * subscription and the counts are read by separate queries. Each count therefore fills in, or
 * fails, without holding back the others. The right to open the wallet is turned into one optional
 * callback, which both the warning and the wallet card receive. Dialogs are only opened here by
 * name; their content lives elsewhere.
 */
import { useQuery } from '@tanstack/react-query'
import { Download, ExternalLink, TriangleAlert } from 'lucide-react'
import { formatCount } from '@/core/format'
import { storeQrUrl, storeUrl } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { downloadQrForUrl } from '@/core/links/qr'
import type { DashboardTabProps } from '@/store/dashboard'
import { type StoreSubscriptionStatus, storeWalletQueries } from '@/store/money/storeWallet'
import { productQueries } from '@/store/products/productQueries'
import { storeQueries } from '@/store/storeQueries'
import { currencyConfigLabel } from '@/store/storeTraits'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Figure, FigureCard } from '@/ui/FigureCard'
import { hasFailed, type Read } from '@/ui/lists/Loaded'
import { TabTitle } from '@/ui/TabTitle'
import { nextBillingOf, subscriptionAlertOf } from './billing'
import { WalletCard } from './WalletCard'

/** A count; "–" if it couldn't be read, as a 0 would pass for the real figure. */
const countIn = <Data,>(read: Read<Data>, pick: (data: Data) => unknown) =>
  read.data ? formatCount(pick(read.data)) : hasFailed(read) ? '–' : '...'

/** An overview of the store. */
export function OverviewTab({ dashboard }: DashboardTabProps) {
  // The categories arrive with the dashboard, so their count needs no query and never shows "..."
  // or "–" like the ones passed through countIn.
  const { store, categories, access, dialogs } = dashboard
  // Until the subscription is read, or if that fails at first, it is an empty object. Without a
  // status there is no warning, and the next billing shows "—", so nothing alarms the owner before
  // the answer is there.
  const { data: subscription = {} } = useQuery(storeWalletQueries.subscription(store.id))
  const metrics = useQuery(storeQueries.metrics(store.id))
  const loyalty = useQuery(storeQueries.loyalty(store.id))
  // This query's data is the number itself, so the pick function further down returns it as it is.
  const products = useQuery(productQueries.count(store.id))
  // Undefined means that the user may not open the wallet. The warning then keeps its text but
  // disables its button, and the wallet card can't be pressed.
  const openWallet = access.canOpenStoreWallet ? () => dialogs.open('storeWallet') : undefined

  return (
    <>
      <SubscriptionAlert subscription={subscription} onPay={openWallet} />
      {/* On a phone the chosen tab already names the screen, so the figures come first. */}
      <div className="max-lg:order-1 max-lg:empty:hidden max-lg:[&_h2]:sr-only">
        <TabTitle title="Resumen">
          {access.isStoreOwner && (
            <Button look="quiet" size="small" onClick={() => dialogs.open('giftLoss')}>
              🎁 Regalos/Pérdidas
            </Button>
          )}
        </TabTitle>
      </div>
      <FigureCard
        figures={[
          { label: 'Vistas de la tienda', value: countIn(metrics, (read) => read.views_count) },
          {
            label: 'Clientes registrados',
            value: countIn(metrics, (read) => read.customers_count),
            // Only staff who may work with customers see their names and phone numbers.
            ...(access.canAccessClientsTab && {
              note: 'Haz clic para ver el listado de clientes.',
              // The note and the press are spread in together, so the hint to click never stands
              // on a figure that does nothing. Without the right, the spread adds neither of them.
              onPress: () => dialogs.open('customers'),
            }),
          },
          { label: 'Próxima facturación', ...nextBillingOf(subscription) },
        ]}
      />
      <div className="grid grid-cols-1 gap-4 max-lg:order-1 md:grid-cols-2">
        <PublicLink slug={store.slug} />
        <Card className="grid grid-cols-2 gap-4">
          <Figure
            label="Clientes fidelizados"
            value={countIn(loyalty, (read) => read.loyalty_customers_count)}
          />
          <Figure
            label="Fuegos obsequiados"
            value={countIn(loyalty, (read) => read.loyalty_fires_given)}
          />
        </Card>
        <Card className="grid grid-cols-2 content-between gap-4">
          <Figure label="Categorías activas" value={formatCount(categories.length)} />
          <Figure label="Productos en menú" value={countIn(products, (count) => count)} />
          <p className="col-span-2 flex flex-wrap items-baseline justify-between gap-x-3">
            <span className="text-note font-medium text-soft">Configuración de moneda</span>
            <span className="font-semibold">{currencyConfigLabel(store)}</span>
          </p>
        </Card>
        <WalletCard storeId={store.id} onOpen={openWallet} />
      </div>
    </>
  )
}

/**
 * Shows the warning that subscriptionAlertOf chooses, in the colour that comes with it. The button
 * leads to the wallet whatever its wording, as payment starts there.
 */
function SubscriptionAlert({
  subscription,
  onPay,
}: {
  subscription: StoreSubscriptionStatus
  /**
   * If missing, the button is disabled but the warning stays readable.
   */
  onPay?: () => void
}) {
  const alert = subscriptionAlertOf(subscription)
  // Most states of a subscription that is in order end here, for example an active one with more
  // than seven days left.
  if (!alert) return null
  return (
    <div className={cx('tint flex flex-wrap items-center gap-3 rounded-field p-4', alert.colour)}>
      <TriangleAlert className="mt-0.5 size-5 shrink-0 self-start" />
      <div className="flex-1 basis-60 text-ink">
        <p className="font-semibold">{alert.title}</p>
        <p>{alert.text}</p>
      </div>
      <Button look="quiet" size="small" className="ml-8" disabled={!onPay} onClick={onPay}>
        {alert.action}
      </Button>
    </div>
  )
}

/**
 * Offers the store's address in three forms: the link follows the path from paths.store, the
 * visible text is the address from storeUrl, and the QR code holds the one from storeQrUrl. A
 * change to one form doesn't change the others here. The slug also goes into the name of the
 * downloaded image, so that the files of several stores can be told apart: "mi-tienda" gives
 * "tienda-mi-tienda-qr.png".
 */
function PublicLink({ slug }: { slug: string }) {
  return (
    <Card className="grid justify-items-start gap-2">
      <h3 className="text-note font-medium text-soft">Link público</h3>
      <a
        href={paths.store(slug)}
        target="_blank"
        rel="noopener noreferrer"
        className="font-semibold wrap-anywhere text-accent hover:underline"
      >
        {storeUrl(slug)}
        <ExternalLink className="ml-1.5 inline size-4" />
      </a>
      <Button
        look="quiet"
        size="small"
        icon={<Download />}
        onClick={() => void downloadQrForUrl(storeQrUrl(slug), `tienda-${slug}-qr.png`)}
      >
        Descargar QR de la tienda
      </Button>
    </Card>
  )
}
