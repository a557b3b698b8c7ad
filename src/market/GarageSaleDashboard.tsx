/*
 * Loads a seller's panel and spreads its data over a set of tabs. The chosen tab lives in the URL,
 * while the contact form's state lives above the tabs, so neither depends on which section is
 * mounted. A socket notification of whatever kind makes the data under `POSTS` be read again.
 */
import { useQuery } from '@tanstack/react-query'
import { Link, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { readAgain } from '@/core/net/queryClient'
import { useSocketEvent } from '@/core/net/socket'
import { Notice } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { Loaded } from '@/ui/lists/Loaded'
import { Tabs } from '@/ui/Tabs'
import { garageQueries, POSTS } from './garage/queries'
import { SellerContactForm, useContactForm } from './garage/SellerContactForm'
import { SellerFigures } from './garage/SellerFigures'
import { SellerPosts } from './garage/SellerPosts'
import type { GarageSaleDashboardData } from './garageRecords'

/**
 * The order matters: the first entry is the fallback tab. `as const` keeps the values as literal
 * types, so a misspelt comparison in `SellerTabs` fails to compile.
 */
const TABS = [
  { value: 'overview', label: 'Resumen' },
  { value: 'inventory', label: 'Productos' },
  { value: 'orders', label: 'Pedidos' },
  { value: 'stats', label: 'Estadísticas' },
  { value: 'info', label: 'Mis Datos' },
] as const

/** The panel of a neighbour who sells used things or small services. */
export function GarageSaleDashboard() {
  const dashboard = useQuery(garageQueries.dashboard())
  // Neighbours have no event for a sale, but each sale sends them a message.
  useSocketEvent('notification', () => readAgain([POSTS]), [POSTS])
  return (
    <div className="grid gap-5">
      <h1 className="text-title">Panel de Emprendedor / Venta de Garaje</h1>
      <Loaded
        read={dashboard}
        failure="Ocurrió un error al cargar tu panel. Inténtalo de nuevo más tarde."
      >
        {(data) => <SellerTabs {...data} />}
      </Loaded>
    </div>
  )
}

/**
 * `store`, `products` and `stats` can each be missing. Without a store there is no notice about
 * the phone, and missing products or figures are passed on as empty ones.
 */
function SellerTabs({ store, products, stats }: GarageSaleDashboardData) {
  // The parameter isn't named `tab`: changing that one leaves a form, while these tabs keep what
  // was typed.
  const [params, setParams] = useSearchParams()
  // `?show=stats` opens the statistics, while an unknown word or no parameter opens the summary.
  // Choosing a tab replaces the whole query string and the current history entry, so the back
  // button leaves the panel instead of stepping through its tabs.
  const { value: tab } = TABS.find(({ value }) => value === params.get('show')) ?? TABS[0]
  // Created here because `SellerContactForm` unmounts when another tab is chosen. State held
  // inside it would be lost with it.
  const contactForm = useContactForm(store)
  return (
    <>
      {store && !store.contact_phone && (
        <Notice>
          Sin teléfono, tus vecinos solo pueden escribirte por correo. Agrégalo en{' '}
          <Link to={paths.profile} className="font-semibold text-accent underline">
            Perfil
          </Link>
          , «Mis Datos».
        </Notice>
      )}
      <Tabs
        label="Secciones del panel"
        tabs={TABS}
        value={tab}
        onChange={(next) => setParams({ show: next }, { replace: true })}
      >
        {tab === 'overview' && <SellerFigures stats={stats ?? {}} />}
        {tab === 'inventory' && <SellerPosts posts={products ?? []} />}
        {tab === 'orders' && (
          <Announced title="Pedidos" text="Próximamente podrás gestionar tus pedidos desde aquí." />
        )}
        {tab === 'stats' && (
          <Announced
            title="Estadísticas Detalladas"
            text="Próximamente podrás ver análisis profundos de tus ventas."
          />
        )}
        {tab === 'info' && <SellerContactForm form={contactForm} />}
      </Tabs>
    </>
  )
}

/**
 * Stands in the tabs that have no content of their own yet.
 */
const Announced = ({ title, text }: { title: string; text: string }) => (
  <Card className="py-10 text-center">
    <h2 className="text-section">{title}</h2>
    <p className="mt-1 text-soft">{text}</p>
  </Card>
)
