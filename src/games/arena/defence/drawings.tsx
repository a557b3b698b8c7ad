import sheet from './drawings.svg?raw'
import type { TowerKey } from './kinds'

const SHEET = { __html: sheet }

/**
 * The drawings of the towers, needed once on a page. Not `hidden`, as browsers don't paint
 * gradients from there.
 */
export const TowerDrawings = () => (
  <div aria-hidden className="absolute size-0 overflow-hidden" dangerouslySetInnerHTML={SHEET} />
)

export const TowerIcon = ({ kind, className }: { kind: TowerKey; className: string }) => (
  <svg aria-hidden viewBox="0 0 80 80" className={className}>
    <use href={`#td-${kind}`} width="80" height="80" />
  </svg>
)
