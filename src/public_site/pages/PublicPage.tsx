/*
 * Gives the public pages their common frame, and two pieces to fill it with: a loading notice and
 * a closing invitation. A page passes its title, intro and the name of a picture; the name decides
 * whether a separate scene file or a crop of the street drawing is shown. The column is at least
 * as tall as the screen and main takes up the spare height, which keeps the footer at the bottom
 * on short pages.
 */
import type { ReactNode } from 'react'
import { Link, NavLink } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Skeleton } from '@/ui/Skeleton'
import { Brand } from './Brand'
import { SiteFooter } from './SiteFooter'
import { type StreetPlace, StreetView } from './StreetView'

/**
 * The paths double as React keys, so no two entries may share one. The list is hidden below the md
 * width, where the header keeps just the brand and the sign-in link.
 */
const PAGES = [
  ['Tiendas', paths.stores],
  ['Bingo', paths.bingoOnline],
  ['Rifas', paths.rafflesInfo],
  ['Transparencia', paths.transparency],
  ['Preguntas', paths.faq],
] as const

/** Pictures of their own, for what the drawing of the street doesn't show. */
const SCENES = { raffle: '/pictures/raffle.svg', helpDesk: '/pictures/help-desk.svg' }
/**
 * Follows the keys of SCENES, so a new scene needs only an entry there.
 */
type Scene = keyof typeof SCENES
/**
 * Narrows place for both branches: a scene name can index SCENES, and what remains must be a
 * StreetPlace. A name present in both would be taken as a scene.
 */
const isScene = (place: StreetPlace | Scene): place is Scene => place in SCENES

/**
 * Used for both kinds of picture, so they take the same room. The picture comes first in the
 * markup and stands above the title on narrow screens; from md up, order-1 moves it after the
 * text, into the right column.
 */
const PICTURE = 'aspect-5/2 rounded-card md:order-1 md:aspect-2/1'

/**
 * The frame of the public pages: links home and into the application, then the title beside a
 * picture.
 */
export function PublicPage({
  title,
  intro,
  place,
  actions,
  footer = <SiteFooter />,
  children,
}: {
  title: string
  intro: string
  place: StreetPlace | Scene
  actions?: ReactNode
  /**
   * Leaving this out, or passing undefined, gives the site footer; null gives none.
   */
  footer?: ReactNode
  children: ReactNode
}) {
  return (
    <div className="flex min-h-dvh flex-col">
      <header className="site-column flex h-16 items-center justify-between gap-6 lg:h-20">
        <Brand />
        <nav aria-label="Páginas" className="ml-auto flex gap-6 font-semibold max-md:hidden">
          {PAGES.map(([name, path]) => (
            <NavLink
              key={path}
              to={path}
              className="py-3 text-soft hover:text-ink aria-[current]:text-accent"
            >
              {name}
            </NavLink>
          ))}
        </nav>
        {/* Visitors without a session are asked to sign in there. */}
        <Link to={paths.lobby} className={buttonClass({ look: 'quiet', size: 'small' })}>
          Entrar
        </Link>
      </header>
      <main className="site-column grid flex-1 grid-cols-1 content-start gap-8 pb-16 lg:gap-12">
        <div className="grid items-center gap-5 md:grid-cols-2 md:gap-10 md:pt-4">
          {isScene(place) ? (
            <img
              src={SCENES[place]}
              alt=""
              width="640"
              height="320"
              className={cx(PICTURE, 'w-full object-cover object-[50%_25%]')}
            />
          ) : (
            <StreetView place={place} className={PICTURE} />
          )}
          <div className="grid gap-3">
            <h1 className="text-title text-balance lg:text-figure">{title}</h1>
            <p className="text-soft lg:text-[1.0625rem]">{intro}</p>
            {actions}
          </div>
        </div>
        {children}
      </main>
      {footer}
    </div>
  )
}

/** Says what is being read, and keeps the room for it. */
export function Loading({ children }: { children: string }) {
  // Both children are put in the same grid cell, so the text lies over the skeleton instead of
  // below it. The relative position keeps the text painted on top.
  return (
    <div role="status" className="grid text-soft *:col-start-1 *:row-start-1">
      <Skeleton className="h-32" />
      <p className="relative place-self-center">{children}</p>
    </div>
  )
}

/** The end of a page: a question, and links that answer it. */
export function Invitation({
  title,
  text,
  children,
}: {
  title: string
  text: string
  children: ReactNode
}) {
  return (
    <Card className="grid justify-items-center gap-3 px-6 py-10 text-center">
      <h2 className="text-title">{title}</h2>
      <p className="max-w-xl text-soft">{text}</p>
      <div className="mt-2 flex flex-wrap justify-center gap-3">{children}</div>
    </Card>
  )
}
