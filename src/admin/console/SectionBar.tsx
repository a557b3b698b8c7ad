/*
 * Shows a horizontally scrolling row of links, one for each entry of SECTIONS, and keeps the
 * active one in view. NavLink marks the active link with aria-current, and the effect finds it by
 * that attribute after each change of path. Pointing at a link already preloads its section's
 * content, which shortens the wait after the click.
 */
import { useEffect, useRef } from 'react'
import { NavLink, useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { cx } from '@/ui/cx'
import { SECTION_CONTENTS } from '../sectionContents'
import { SECTIONS } from './sections'

/** The links to all sections. The bar scrolls the current one to its middle. */
export function SectionBar() {
  const bar = useRef<HTMLElement>(null)
  const { pathname } = useLocation()
  // Runs after the render, when aria-current is already on the new link. If no link is current,
  // the bar stays where it is.
  useEffect(() => {
    const current = bar.current?.querySelector<HTMLElement>('[aria-current]')
    if (!current || !bar.current) return
    // A link 80 wide at offset 700 in a bar 400 wide gives 700 - (400 - 80) / 2 = 540. Near either
    // end the browser clamps the value.
    bar.current.scrollLeft =
      current.offsetLeft - (bar.current.clientWidth - current.offsetWidth) / 2
  }, [pathname])

  return (
    <nav
      ref={bar}
      aria-label="Secciones de administración"
      className="no-scrollbar sticky top-(--bar-top) z-10 -mx-4 -mt-4 flex h-(--section-bar) items-stretch overflow-x-auto border-b border-line bg-base px-2 py-1.5 lg:-mr-(--corner) lg:-ml-6 low:static"
    >
      {SECTIONS.map(({ path, label, Icon }) => (
        <NavLink
          key={path}
          end={path === ''}
          to={path ? paths.adminSection(path) : paths.admin}
          onPointerEnter={() => SECTION_CONTENTS[path].preload()}
          className={({ isActive }) =>
            cx(
              'flex min-w-14 shrink-0 flex-col items-center justify-start gap-0.5 rounded-field px-2 pt-2 text-center text-[0.6875rem]/[1.15] font-medium -outline-offset-2 transition-colors duration-150 xl:min-w-0 xl:flex-auto xl:shrink',
              isActive ? 'bg-accent/15 text-accent' : 'text-faint hover:text-ink',
            )
          }
        >
          <Icon className="size-5 shrink-0" strokeWidth={1.8} />
          <span className="max-w-20">{label}</span>
        </NavLink>
      ))}
    </nav>
  )
}
