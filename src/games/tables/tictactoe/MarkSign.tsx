/*
 * Draws an X or an O as a decorative SVG in three layers: a dark copy of the shape shifted down,
 * the shape in a gradient, and a thin highlight on top.
 */
import { useId } from 'react'
import type { Mark } from './records'

/**
 * Light to dark. `place / 2` puts the three stops at 0, 0.5 and 1, so a fourth shade would fall
 * past the end.
 */
const SHADES = { X: ['#d6c6ff', '#a78bfa', '#7650dc'], O: ['#c3e4ff', '#5cb3ff', '#2178cf'] }
const SHAPES = {
  X: { body: 'M27 27L73 73M73 27L27 73', shine: 'M25 24L46 45' },
  O: { body: 'M25 50a25 25 0 1 0 50 0a25 25 0 1 0-50 0', shine: 'M24 40A28 28 0 0 1 44 23' },
}

export function MarkSign({ mark, className }: { mark: Mark; className?: string }) {
  // Ids are shared by the whole document, and several signs can be on one page, so each gradient
  // needs its own.
  const id = useId()
  const { body, shine } = SHAPES[mark]
  return (
    <svg aria-hidden viewBox="0 0 100 100" fill="none" strokeLinecap="round" className={className}>
      <linearGradient id={id} x2="1" y2="1">
        {SHADES[mark].map((shade, place) => (
          <stop key={shade} offset={place / 2} stopColor={shade} />
        ))}
      </linearGradient>
      <path d={body} transform="translate(0 4)" stroke="#000" opacity=".35" strokeWidth="17" />
      <path d={body} stroke={`url(#${id})`} strokeWidth="16" />
      <path d={shine} stroke="#fff" opacity=".65" strokeWidth="3.5" />
    </svg>
  )
}
