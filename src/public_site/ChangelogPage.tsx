/*
 * Public page with the news of the platform, grouped by day. One query feeds it: Loaded handles
 * waiting and failure, then Entries either shows an empty state or cuts the list into runs of
 * days, each with a heading and its cards. The page frame takes the links at the top and the
 * footer as ready elements, and neither depends on the query, so both appear even when the news
 * cannot be read.
 */
import { useQuery } from '@tanstack/react-query'
import { AtSign, Clock, Send, Sparkles } from 'lucide-react'
import { Link } from 'react-router'
import { formatTime } from '@/core/format'
import { paths } from '@/core/links/paths'
import { CleanHtml } from '@/core/screens/CleanHtml'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { Brand } from './pages/Brand'
import { runsOfDays } from './pages/changelogDays'
import { PublicPage } from './pages/PublicPage'
import { publicQueries } from './queries'
import type { ChangelogEntry } from './records'

/**
 * Each key is a heading and its array the names below it. They are drawn as plain paragraphs, not
 * as links.
 */
const FOOTER_COLUMNS = {
  Producto: ['Tiendas', 'Juegos', 'Economía', 'Precios'],
  Empresa: ['Sobre nosotros', 'Blog', 'Soporte', 'Contacto'],
}

function EntryCard({ title, category, version, created_at, content_html }: ChangelogEntry) {
  // When the date yields no label, the clock disappears along with the time. Category and version
  // are optional in the same way.
  const timeLabel = formatTime(created_at)
  return (
    <article className="grid animate-rise grid-cols-1 gap-3 rounded-card border border-line bg-panel p-5 [--rise:12px] [animation-duration:500ms]">
      <div className="flex items-start justify-between gap-4">
        <div className="grid justify-items-start gap-2">
          <h3 className="text-section wrap-anywhere">{title}</h3>
          {category && <Badge tone="accent">{category}</Badge>}
        </div>
        <div className="grid max-w-2/5 shrink-0 justify-items-end gap-1 text-note text-soft">
          {version && <p className="font-semibold wrap-anywhere">Versión {version}</p>}
          {timeLabel && (
            <p className="flex items-center gap-1">
              <Clock className="size-3.5" />
              {timeLabel}
            </p>
          )}
        </div>
      </div>
      <CleanHtml html={content_html} />
    </article>
  )
}

function Entries({ entries }: { entries: ChangelogEntry[] }) {
  // Loaded is given no text for an empty list, so that case is handled here.
  if (entries.length === 0) {
    return (
      <Card>
        <EmptyState icon={<Sparkles />} title="No hay novedades aún">
          Pronto verás las últimas actualizaciones aquí.
        </EmptyState>
      </Card>
    )
  }
  // Each run must hold at least one entry, because the id of its first one is the key of the
  // section. The date label would not do as a key, since it can be empty. Without a label the
  // heading is left out, and md:col-start-2 still keeps the cards in the second column, in line
  // with the other days.
  return runsOfDays(entries).map(({ dateLabel, entries: ofDay }) => (
    <section
      key={ofDay[0]!.id}
      className="grid grid-cols-1 gap-3 md:grid-cols-[14rem_minmax(0,1fr)]"
    >
      {dateLabel && <h2 className="font-semibold text-soft md:pt-5">{dateLabel}</h2>}
      <div className="grid grid-cols-1 gap-3 md:col-start-2">
        {ofDay.map((entry) => (
          <EntryCard key={entry.id} {...entry} />
        ))}
      </div>
    </section>
  ))
}

function Links() {
  // isAdmin is a function and must be called: the bare name would be truthy for everyone and show
  // the edit link to all visitors.
  const { isAdmin } = useAuth()
  const look = buttonClass({ look: 'quiet', size: 'small' })
  // The documentation and support links are plain anchors, so the browser loads those pages anew,
  // while the admin link moves within the router. The two anchors are hidden on narrow screens;
  // the admin link stays.
  return (
    <div className="flex gap-2">
      <a href="/docs" className={`${look} max-md:hidden`}>
        Ver Docs
      </a>
      <a href="/support" className={`${look} max-md:hidden`}>
        Soporte
      </a>
      {isAdmin() && (
        <Link to={paths.adminSection('changelog')} className={buttonClass({ size: 'small' })}>
          Editar changelog
        </Link>
      )}
    </div>
  )
}

function Footer() {
  // On wide screens the brand takes two of the four columns and the two lists one each. On narrow
  // ones the brand fills a row and the lists share the next. A third list would need another
  // division.
  return (
    <footer className="border-t border-line py-8 text-note text-soft">
      <div className="site-column grid grid-cols-2 gap-6 md:grid-cols-4">
        <div className="col-span-2 grid content-start gap-2">
          <Brand />
          <p>Espacio digital para comerciar, jugar y conectar</p>
          <div className="flex gap-3 text-faint *:size-4.5">
            <Send />
            <AtSign />
          </div>
        </div>
        {Object.entries(FOOTER_COLUMNS).map(([title, names]) => (
          <div key={title} className="grid gap-1.5">
            <h2 className="font-bold text-ink">{title}</h2>
            {names.map((name) => (
              <p key={name}>{name}</p>
            ))}
          </div>
        ))}
        <p className="col-span-full text-faint">© 2025 TARVOQOR. Todos los derechos reservados.</p>
      </div>
    </footer>
  )
}

export function ChangelogPage() {
  // The entries get no default here: Loaded calls its child with them once they have been read.
  const read = useQuery(publicQueries.changelog)
  return (
    <PublicPage
      title="Changelog TarvoQOR"
      intro="Novedades, características y mejoras de la plataforma"
      place="cart"
      actions={<Links />}
      footer={<Footer />}
    >
      <Loaded read={read} failure="Error al cargar el changelog." skeleton={<PageSpinner />}>
        {(entries) => <Entries entries={entries} />}
      </Loaded>
    </PublicPage>
  )
}
