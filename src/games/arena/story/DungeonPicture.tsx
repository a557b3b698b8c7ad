import art from './dungeonArt.svg?raw'

const ART = { __html: art }

/**
 * The drawings for these pictures, needed once on a page. Not `hidden`, as browsers don't paint
 * gradients from there.
 */
export const DungeonArt = () => (
  <div aria-hidden className="absolute size-0 overflow-hidden" dangerouslySetInnerHTML={ART} />
)

export type Foe = 'crawler' | 'leaper' | 'spitter' | 'boss'

/** Enough tiles for a wide banner. */
const TILES = [-192, -144, -96, -48, 0, 48, 96, 144]

/** An enemy of the dungeon, in front of its wall. */
export function FoePicture({ foe, className }: { foe: Foe; className: string }) {
  const isBoss = foe === 'boss'
  const [size, eye] = isBoss ? [92, 42] : [76, 26]
  return (
    <svg aria-hidden viewBox="-50 -50 100 100" className={className}>
      {TILES.map((x) => (
        <use key={x} href="#dg-wall" x={x + 20} y={-50} width={48} height={48} opacity={0.35} />
      ))}
      {TILES.map((x) => (
        <use key={x} href="#dg-floor2" x={x} y={-2} width={54} height={54} />
      ))}
      <use href={`#dg-${foe}`} x={-size / 2} y={-size / 2} width={size} height={size} />
      <use href="#dg-eye" x={-eye / 2} y={-eye / 2} width={eye} height={eye} />
    </svg>
  )
}
