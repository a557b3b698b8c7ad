/*
 * Shows the planet's research projects with their progress and starts the next level of one. The
 * level of each project is read from the planet state on every render, and the progress bar, the
 * price and the choice between button and final mark all follow from it. All projects share one
 * write, so a running one disables the other buttons too, and a remembered id tells which button
 * shows as busy.
 */
import { Check } from 'lucide-react'
import { useState } from 'react'
import { formatAmount, formatCount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { BuildingType, PlanetState } from '@/games/arena/planetRecords'
import {
  MAX_RESEARCH_LEVEL,
  PlanetResearchList,
  researchLevelOf,
  type ResearchProject,
  researchPrice,
} from '@/games/arena/planetRules'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { BuildingPicture } from '../art/BuildingPicture'
import { SceneDialog } from '../art/SceneDialog'
import { startResearch } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'

/**
 * Research has no pictures of its own here, so each project borrows that of a building. The record
 * type demands an entry for every project key.
 */
const PICTURES: Record<ResearchProject['key'], BuildingType> = {
  mining: 'node',
  storage: 'storage',
  defense: 'command_center',
  engineering: 'factory',
}

/** Four projects that improve the whole planet. */
export function ResearchDialog({ state, ...control }: DialogControl & { state: PlanetState }) {
  // The project itself is the input of the write, since sending needs its id while the level
  // checks need its key.
  const research = usePlanetWrite<ResearchProject>({
    name: 'research',
    // The id goes to the server; the key, used below, finds the level in the planet state. The two
    // are not interchangeable.
    send: ({ id }) => startResearch(id),
    // Any rise of this project's level counts, for example from 1 to 2. Levels of the other
    // projects play no part.
    hasHappened: (before, now, project) =>
      researchLevelOf(now, project.key) > researchLevelOf(before, project.key),
    // Priced from the level in the given state, so a state that has moved on gives the price of
    // its own next step and not the one that was on the button.
    priceIn: (now, { key }) => researchPrice(researchLevelOf(now, key)),
    failure: 'Error al investigar',
    onSuccess: () => window.alert('Investigación completada exitosamente'),
  })
  // Holds the id of the project last started. It is left in place after the write ends, so it is
  // read only together with `isRunning`.
  const [studied, setStudied] = useState<string>()
  return (
    <SceneDialog
      {...control}
      building="research_center"
      light="#3b2a78"
      title="CENTRO DE INVESTIGACIÓN"
      note={`💰 ${formatAmount(state.walletBalance)} DC`}
    >
      <div className="mt-16 grid gap-3 md:grid-cols-2">
        {PlanetResearchList.map((project) => {
          // The present level is also the input for the price, so the button shows the cost of
          // going from this level to the next.
          const level = researchLevelOf(state, project.key)
          // Uses `>=` so that a level above the maximum also counts as finished. A finished
          // project gets no button, so no research can be started from here beyond the last level.
          const isMaxed = level >= MAX_RESEARCH_LEVEL
          return (
            <article
              key={project.id}
              aria-label={project.name}
              className={cx(
                'grid content-between gap-3 rounded-card border bg-panel/90 p-4',
                isMaxed ? 'border-good' : 'border-line',
              )}
            >
              <div className="flex items-center gap-3">
                <BuildingPicture
                  type={PICTURES[project.key]}
                  className="-my-2 h-20 w-20 shrink-0"
                />
                <div>
                  <h3 className="text-section">{project.name}</h3>
                  <p className="text-soft">{project.description}</p>
                </div>
              </div>
              <div className="grid gap-3 sm:flex sm:items-center sm:justify-between">
                <div className="flex items-center justify-between gap-2 sm:grid">
                  <span className="font-semibold">
                    Progreso: {level} / {MAX_RESEARCH_LEVEL}
                  </span>
                  <span aria-hidden className="flex gap-1">
                    {Array.from({ length: MAX_RESEARCH_LEVEL }, (_, step) => (
                      <span
                        key={step}
                        className={cx(
                          'h-1.5 w-5 rounded-full',
                          step >= level ? 'bg-line' : isMaxed ? 'bg-good' : 'bg-special',
                        )}
                      />
                    ))}
                  </span>
                </div>
                {isMaxed ? (
                  <span className="flex items-center gap-2 text-right font-bold text-good">
                    <Check className="size-5 shrink-0" /> TECNOLOGÍA AL MÁXIMO
                  </span>
                ) : (
                  <Button
                    isBusy={research.isRunning && studied === project.id}
                    disabled={research.isRunning}
                    className="px-4! whitespace-nowrap"
                    onClick={() => {
                      // Remembered before the write starts, so the busy sign does not appear on
                      // the project that was started earlier.
                      setStudied(project.id)
                      void research.run(project)
                    }}
                  >
                    INVESTIGAR (💰 {formatCount(researchPrice(level))})
                  </Button>
                )}
              </div>
            </article>
          )
        })}
      </div>
    </SceneDialog>
  )
}
