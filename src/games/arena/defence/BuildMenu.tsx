import { cx } from '@/ui/cx'
import { TowerDrawings, TowerIcon } from './drawings'
import { DefenderTowerTypes, TOWER_KEYS, type TowerKey } from './kinds'

/** What the chosen tower does, and where it can be built. */
export const TowerNote = ({ kind }: { kind: TowerKey }) => {
  const { name, purpose } = DefenderTowerTypes[kind]
  return (
    <p className="text-center text-note text-balance text-soft">
      <b className="text-ink">{name}</b>: {purpose}. Sobre el camino solo va un Antivirus.
    </p>
  )
}

/** The towers to choose from. A press on a free cell builds the chosen one. */
export function BuildMenu({
  chosen,
  onChoose,
  money = Infinity,
  sign,
}: {
  chosen: TowerKey
  onChoose: (kind: TowerKey) => void
  /** Towers that cost more can't be chosen. */
  money?: number
  /** The sign before each price. */
  sign: string
}) {
  return (
    <div
      role="group"
      aria-label="Torres"
      className="grid grow grid-cols-4 content-start gap-2 xl:grid-cols-2 sideways:grid-cols-2"
    >
      <TowerDrawings />
      {TOWER_KEYS.map((kind) => {
        const { name, cost } = DefenderTowerTypes[kind]
        return (
          <button
            key={kind}
            type="button"
            aria-pressed={kind === chosen}
            disabled={cost > money}
            onClick={() => onChoose(kind)}
            className={cx(
              'grid min-w-0 justify-items-center rounded-field border border-line bg-raised px-1 pt-1 pb-1.5 text-note font-semibold sideways:grid-cols-[auto_1fr] sideways:justify-items-start sideways:py-1.5',
              'aria-pressed:border-accent aria-pressed:bg-accent/15 disabled:*:opacity-45 disabled:*:grayscale',
            )}
          >
            <TowerIcon kind={kind} className="size-12 sideways:row-span-2 sideways:size-9" />
            <span>{name}</span>
            <span className="font-bold text-coin">
              {sign}
              {cost}
            </span>
          </button>
        )
      })}
    </div>
  )
}
