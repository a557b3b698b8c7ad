/*
 * Draws the character list as a grid of toggle buttons. The choice itself lives with the caller,
 * which passes in the selected id and hears of each pick through a callback, so a click changes
 * nothing here until a new id comes back. Loaded takes the whole query and calls the inner
 * function with the list.
 */
import { useQuery } from '@tanstack/react-query'
import { cx } from '@/ui/cx'
import { Loaded } from '@/ui/lists/Loaded'
import { arenaQueries } from './queries'

/**
 * The price needs both flags to be false: a paid character that is already unlocked shows none,
 * and neither does a free one that is still locked, though its button is disabled.
 */
export function Characters({
  selected,
  onPick,
  className,
}: {
  selected: string
  /**
   * Gets ids of unlocked characters only, as the button of a locked one is disabled.
   */
  onPick: (characterId: string) => void
  className?: string
}) {
  const characters = useQuery(arenaQueries.characters)
  return (
    <section className={cx('grid min-w-0 content-start gap-2', className)}>
      <h2 className="border-b-2 border-line pb-1 text-section">Seleccionar Personaje</h2>
      <Loaded read={characters} failure="No pudimos leer los personajes">
        {(list) => (
          <div className="grid grid-cols-2 gap-2">
            {list.map(({ id, name, role, attack_type, free, unlocked, unlock_cost_fires }) => (
              <button
                key={id}
                type="button"
                aria-pressed={id === selected}
                disabled={!unlocked}
                onClick={() => onPick(id)}
                className="min-w-0 rounded-field border border-line bg-panel p-3 text-left transition-colors duration-150 hover:border-faint disabled:opacity-50 aria-pressed:border-accent aria-pressed:bg-accent/10"
              >
                <span className="block font-semibold">{name}</span>
                <span className="block text-note text-soft">
                  {role} / {attack_type}
                </span>
                {!free && !unlocked && (
                  <span className="block text-note font-semibold text-fire">
                    {unlock_cost_fires} Fuegos
                  </span>
                )}
              </button>
            ))}
          </div>
        )}
      </Loaded>
    </section>
  )
}
