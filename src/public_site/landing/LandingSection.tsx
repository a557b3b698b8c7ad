/*
 * Frames a landing section: its heading and subtitle rise in through RevealOnScroll, while the
 * children sit below, outside that reveal, and can bring reveals of their own.
 */
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { RevealOnScroll } from './RevealOnScroll'

export const HEADING = 'text-title text-balance lg:text-figure'
export const PICTURE_CARD = 'h-full overflow-hidden rounded-card border border-line bg-panel'

export function LandingSection({
  id,
  title,
  subtitle,
  children,
}: {
  id?: string
  title: string
  subtitle: string
  children: ReactNode
}) {
  return (
    <section id={id} className="site-column grid scroll-mt-24 grid-cols-1 gap-6 lg:gap-9">
      <RevealOnScroll>
        <h2 className={HEADING}>{title}</h2>
        <p className="mt-2 text-soft lg:text-[1.0625rem]">{subtitle}</p>
      </RevealOnScroll>
      {children}
    </section>
  )
}

/** A sentence with the words up to its colon in bold. */
export function WithLead({ text }: { text: string }) {
  // Without a colon indexOf gives -1, so end is 0 and nothing is bold. In "Seguimiento GPS:
  // viajes" the colon is at 15, so end is 16 and the colon belongs to the bold part.
  const end = text.indexOf(':') + 1
  return (
    <span className="text-soft">
      <strong className="text-ink">{text.slice(0, end)}</strong>
      {text.slice(end)}
    </span>
  )
}

/**
 * Renders a list item, so its parent must be a list.
 */
export function Checked({
  colour = 'text-good',
  children,
}: {
  colour?: string
  children: ReactNode
}) {
  return (
    <li className="flex gap-2.5">
      <Check strokeWidth={2.5} className={cx('mt-[0.15em] size-[1.2em] shrink-0', colour)} />
      {children}
    </li>
  )
}
