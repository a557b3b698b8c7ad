/*
 * Lists recipes to choose from, narrowed by a search on their names. Only the search text is kept
 * here; the chosen recipe comes in as `current` and a new choice goes out through `onSelect`.
 */
import { useState } from 'react'
import { toNumber } from '@/core/numbers'
import { searchIn } from '@/core/search'
import { sameId } from '@/core/wire'
import type { Recipe } from '@/store/stock/inventoryRecords'
import { SearchField } from '@/ui/fields/SearchField'
import { withUnit } from '../inventory/quantities'

/**
 * Built once for the module, as it doesn't depend on props. Given the typed text, it returns the
 * test that `filter` applies to each recipe.
 */
const recipeSearch = searchIn(({ name }: Recipe) => [name])

/**
 * A click on the recipe that is already chosen is ignored, so `onSelect` reports real changes
 * only. The yield is shown beside a name only if it has both a unit and a readable quantity.
 */
export function RecipePicker({
  recipes,
  current,
  onSelect,
}: {
  recipes: Recipe[]
  current: Recipe
  onSelect: (recipe: Recipe) => void
}) {
  const [search, setSearch] = useState('')
  // Filtering doesn't touch the choice: the current recipe may drop out of the list and still be
  // the chosen one.
  const found = recipes.filter(recipeSearch(search))
  return (
    <div className="grid grid-cols-1 gap-2">
      <h3 className="text-note font-medium text-soft">Seleccionar receta a craftear</h3>
      <SearchField label="Buscar receta por nombre..." value={search} onChange={setSearch} />
      <div className="grid max-h-36 grid-cols-1 gap-1 overflow-y-auto md:max-h-60">
        {found.map((recipe) => (
          <button
            key={recipe.id}
            type="button"
            aria-pressed={sameId(recipe.id, current.id)}
            onClick={() => !sameId(recipe.id, current.id) && onSelect(recipe)}
            className="flex min-h-11 items-center justify-between gap-3 rounded-field px-3 text-left font-semibold -outline-offset-2 hover:bg-raised aria-pressed:bg-accent/10 aria-pressed:text-accent"
          >
            <span className="truncate">{recipe.name}</span>
            {recipe.yields_unit && toNumber(recipe.yields_quantity, null) !== null && (
              <span className="shrink-0 text-note font-normal text-soft">
                {withUnit(recipe.yields_quantity, recipe.yields_unit)}
              </span>
            )}
          </button>
        ))}
      </div>
      {found.length === 0 && (
        <p className="text-note text-soft">No se encontraron recetas para ese término.</p>
      )}
    </div>
  )
}
