/*
 * Lists the forge's recipes by category beside the materials in the inventory, and sends the order
 * for the recipe that the player picks. Each card gets its quantity from a map held here, and
 * reports steps and orders back through callbacks. One write serves all cards, so while it runs
 * every card is held back and only the chosen one shows as busy. Success is judged by how many
 * units of the result the inventory has gained.
 */
import { useState } from 'react'
import { formatAmount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { PlanetState } from '@/games/arena/planetRecords'
import { type ForgeRecipe, PlanetForgeRecipes } from '@/games/arena/planetRules'
import { SceneDialog } from '../art/SceneDialog'
import { forgeRecipe } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { capitalsOf, iconOf } from '../vocabulary'
import { countHeld, heldItems } from './forgeability'
import { RecipeCard } from './RecipeCard'

/**
 * The sections appear in this order. A recipe whose category is not in this list would not be
 * shown at all.
 */
const CATEGORIES: [ForgeRecipe['category'], title: string][] = [
  ['refinery', 'Refinería Elemental'],
  ['parts', 'Manufactura de Piezas'],
  ['fleet', 'Ensamblaje de Flota'],
  ['buildings', 'Planos de Estructuras'],
]

/**
 * The whole recipe is carried along, not just its id, because the check after sending needs to
 * know which item results.
 */
interface Order {
  recipe: ForgeRecipe
  quantity: number
}

/** Makes parts, vehicles and buildings from materials. */
export function ForgeDialog({ state, ...control }: DialogControl & { state: PlanetState }) {
  // Keyed by recipe id. A recipe that was never stepped has no entry and counts as 1, and a step
  // down stops at 1.
  const [quantities, setQuantities] = useState<Record<string, number>>({})
  const forge = usePlanetWrite<Order, Awaited<ReturnType<typeof forgeRecipe>>>({
    name: 'forge',
    // The server gets only the id and the quantity.
    send: ({ recipe, quantity }) => forgeRecipe(recipe.id, quantity),
    // With 2 units before and an order of 3, the inventory must hold at least 5. The counts add up
    // all rows of an item, so it does not matter whether the new units form a row of their own.
    hasHappened: (before, now, { recipe, quantity }) =>
      countHeld(now, recipe.result) - countHeld(before, recipe.result) >= quantity,
    failure: 'Error al forjar',
    // An empty message falls back to the fixed text just as an absent one does, since `||` is used
    // here and not `??`.
    onSuccess: (answer) => window.alert(answer?.message || 'Ensamblaje completado'),
  })
  // The write tells that something is running but not for which card, so the recipe's id is
  // remembered here. It is not cleared afterwards, and so it means something only while the write
  // runs.
  const [making, setMaking] = useState<string>()
  // Rows of the same item are merged first, which also makes `item_key` unique enough to serve as
  // the list key.
  const materials = heldItems(state.inventory)
  return (
    <SceneDialog
      {...control}
      building="forge"
      light="#4a1e1a"
      title="LA FORJA DE TARVOQOR"
      note={`💰 ${formatAmount(state.walletBalance)} DC · 🔥 ${formatAmount(state.firesBalance)}`}
    >
      <div className="grid grid-cols-1 items-start gap-6 lg:grid-cols-[14rem_1fr]">
        <section className="min-w-0 lg:sticky lg:top-0">
          <h3 className="mb-2 text-note font-semibold text-soft">MATERIALES DISPONIBLES</h3>
          {materials.length === 0 && <p className="text-soft">No hay materiales</p>}
          <ul
            // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
            tabIndex={0}
            aria-label="Materiales"
            className="no-scrollbar -mx-5 flex gap-2 overflow-x-auto px-5 lg:mx-0 lg:grid lg:px-0"
          >
            {materials.map(({ item_key, quantity }) => (
              <li
                key={item_key}
                className="grid shrink-0 justify-items-center rounded-field border border-line bg-panel/80 px-3 py-2 lg:flex lg:justify-between lg:gap-2"
              >
                <span className="order-2 text-[0.6875rem] text-soft lg:order-none">
                  {iconOf(item_key)} {capitalsOf(item_key)}
                </span>
                <b>x{quantity}</b>
              </li>
            ))}
          </ul>
        </section>
        <div className="grid min-w-0 gap-6">
          {CATEGORIES.map(([category, title]) => (
            <section key={category}>
              <h3 className="mb-2 text-section">{title}</h3>
              <div className="grid gap-3 md:grid-cols-2">
                {PlanetForgeRecipes.filter((recipe) => recipe.category === category).map(
                  (recipe) => {
                    const quantity = quantities[recipe.id] ?? 1
                    return (
                      <RecipeCard
                        key={recipe.id}
                        {...{ state, recipe, quantity }}
                        onStep={(by) =>
                          setQuantities((all) => ({
                            ...all,
                            [recipe.id]: Math.max(1, (all[recipe.id] ?? 1) + by),
                          }))
                        }
                        isBusy={forge.isRunning && making === recipe.id}
                        isHeldBack={forge.isRunning}
                        onForge={() => {
                          // Set together with the start of the write, so that the busy sign lands
                          // on this card and not on the one made before.
                          setMaking(recipe.id)
                          void forge.run({ recipe, quantity })
                        }}
                      />
                    )
                  },
                )}
              </div>
            </section>
          ))}
        </div>
      </div>
    </SceneDialog>
  )
}
