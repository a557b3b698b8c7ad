/*
 * Lets a user make a batch of a production recipe, reach the dialogs that edit or craft recipes,
 * and look at past batches. State holds just the id of the chosen recipe and the quantity as
 * typed; the recipe itself and the numeric quantity are derived from them on each render.
 * Submitting hands both to `useBatch`, whose callback empties the quantity once the batch is made.
 * While a batch has an open outcome, it is shown above the card and the submit button stays
 * disabled.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { positive } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { ClosableFields } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import type { InventorySectionProps } from '../inventory/dialogs'
import { decimalsIn } from '../inventory/quantities'
import { BatchHistory } from './BatchHistory'
import { describeBatch, useBatch } from './useBatch'

export function ProductionSection({
  dashboard: { store, access },
  dialogs,
}: InventorySectionProps) {
  const read = useQuery(inventoryQueries.recipes(store.id))
  const [recipeId, setRecipeId] = useState('')
  const [typed, setTyped] = useState('')
  // The chosen recipe is kept and only the amount is emptied, so a second batch needs a newly
  // typed quantity.
  const batch = useBatch(store, () => {
    setTyped('')
    // The outcome of a batch from the crafting dialog may become known here first.
    dialogs.close('crafting')
  })

  // Found again in the newest list on each render, so an edited recipe takes effect at once. One
  // that has gone from the list becomes undefined, which disables the quantity, the edit button
  // and the submit button.
  const recipe = read.data?.find(({ id }) => sameId(id, recipeId))
  const quantity = positive(typed)
  // Crafting falls back to the first recipe, so its button works before anything is chosen, while
  // editing needs an explicit choice. With no recipes, or none read yet, this is undefined and the
  // button is disabled.
  const toCraft = recipe ?? read.data?.[0]
  // Takes the recipe itself or a boolean, as only its truthiness counts. The right to manage the
  // inventory is needed in either case.
  const opener = (isPossible: unknown) =>
    ({ look: 'quiet', size: 'small', disabled: !access.canManageInventory || !isPossible }) as const

  return (
    <>
      {/* It stands outside the card, which is folded on a phone. */}
      <OpenOutcome of={batch}>{describeBatch}</OpenOutcome>
      <TitledCard
        title="Recetas de producción"
        unfold="Ver las recetas de producción"
        note="Define fórmulas de producción usando ingredientes y productos compuestos. El costo se calcula automáticamente con base en el costo de cada componente."
        beside={
          <div className="flex flex-wrap gap-2">
            <Button {...opener(true)} onClick={() => dialogs.open('recipe', null)}>
              Nueva receta
            </Button>
            <Button {...opener(recipe)} onClick={() => recipe && dialogs.open('recipe', recipe)}>
              Editar receta
            </Button>
            <Button
              {...opener(toCraft)}
              onClick={() => toCraft && dialogs.open('crafting', toCraft)}
            >
              Centro de crafteo
            </Button>
          </div>
        }
      >
        <div className="grid grid-cols-1 items-start gap-4 @4xl:grid-cols-[14rem_1fr]">
          {hasFailed(read) ? (
            <ReadFailure read={read} failure="No pudimos cargar las recetas" />
          ) : (
            <form
              aria-label="Lote de producción"
              className="grid items-end gap-3 @xl:grid-cols-[3fr_2fr_auto] @4xl:grid-cols-1"
              onSubmit={(event) => {
                // Without this the browser would submit the form itself and reload the page.
                event.preventDefault()
                // The quantity is what the batch should yield, in the recipe's `yields_unit`, and
                // not a number of runs.
                if (recipe && quantity) void batch.run({ recipe, quantity, notes: null })
              }}
            >
              <ClosableFields isClosed={batch.isClosed}>
                <SelectField
                  label="Receta"
                  placeholder="Selecciona receta"
                  disabled={!read.data}
                  options={
                    read.data?.map(({ id, name }) => ({ value: String(id), label: name })) ?? []
                  }
                  value={recipeId}
                  onChange={(id) => {
                    setRecipeId(id)
                    // The amount was typed in the unit of the earlier recipe: 500 meant as g would
                    // otherwise stand as 500 kg for the next one.
                    setTyped('')
                  }}
                />
                <MoneyField
                  isCompact
                  label="Cantidad a producir"
                  sign={recipe?.yields_unit}
                  decimals={decimalsIn(recipe?.yields_unit)}
                  disabled={!recipe}
                  value={typed}
                  onChange={setTyped}
                />
              </ClosableFields>
              <Button
                type="submit"
                isBusy={batch.isRunning}
                disabled={!access.canManageInventory || !recipe || !quantity || Boolean(batch.open)}
              >
                Ejecutar lote
              </Button>
            </form>
          )}
          <BatchHistory storeId={store.id} />
        </div>
      </TitledCard>
    </>
  )
}
