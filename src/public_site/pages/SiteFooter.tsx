/*
 * Closes the public pages with the brand, a row of links and a line with the year. Internal pages
 * go through the router's Link; the Telegram community is an ordinary link that opens a new tab,
 * and is shown only if its setting yields an address.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { TELEGRAM_BOT_URL } from '@/core/settings'
import { Brand } from './Brand'

/**
 * Paths are the React keys here, so each must appear once.
 */
const PAGES = [
  ['Directorio de Tiendas', paths.stores],
  ['Preguntas Frecuentes', paths.faq],
  ['Transparencia y Auditorías', paths.transparency],
  ['Historial de Versiones', paths.changelog],
  ['Acceder', paths.login()],
] as const

const LINK = 'flex min-h-11 items-center hover:text-accent'
/**
 * Worked out once, when the module loads, and not at each render.
 */
const YEAR = new Date().getFullYear()

export function SiteFooter() {
  // An empty result drops the link and leaves the others as they are.
  const community = safeHref(TELEGRAM_BOT_URL)
  return (
    <footer className="border-t border-line bg-base py-8 text-note">
      <div className="site-column flex flex-wrap items-center justify-between gap-x-8 gap-y-3">
        <Brand />
        <nav
          aria-label="Más de TarvoQOR"
          className="grid grid-cols-2 gap-x-6 font-semibold max-lg:w-full sm:flex sm:flex-wrap"
        >
          {community && (
            <a href={community} target="_blank" rel="noopener noreferrer" className={LINK}>
              Comunidad Telegram
            </a>
          )}
          {PAGES.map(([name, path]) => (
            <Link key={path} to={path} className={LINK}>
              {name}
            </Link>
          ))}
        </nav>
        <div className="flex w-full flex-wrap justify-between gap-x-8 gap-y-1 text-faint">
          <p>© {YEAR} TarvoQOR Venezuela</p>
          <p>Calidez, velocidad y transparencia en cada acción.</p>
        </div>
      </div>
    </footer>
  )
}
