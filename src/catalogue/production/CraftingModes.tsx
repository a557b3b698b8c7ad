/*
 * Draws the two ways to size a batch in the crafting form: from a wished output to the materials
 * it needs, or from amounts of materials to the output they give. Both work through the number of
 * runs of the base recipe, which may be a fraction. They take the same props, so the dialog can
 * swap one for the other, and they keep what is typed in the form that they are handed.
 */
import { formatDecimals } from '@/core/format'
import { positive } from '@/core/numbers'
import type { FormOf } from '@/core/writes/useForm'
import type { Recipe } from '@/store/stock/inventoryRecords'
import { Badge, Notice } from '@/ui/Badge'
import { MoneyField } from '@/ui/fields/MoneyField'
import { decimalsIn, withUnit } from '../inventory/quantities'
import { amountOf, type Material, outputOf, runsFromAmounts, shortfallOf } from './crafting'

/**
 * Both modes share these values, but only the fields of the chosen mode decide the batch's size.
 * Numbers stay as typed text until they are checked or sent.
 */
export interface CraftingValues {
  mode: 'byProduction' | 'byIngredients'
  quantity: string
  /** The typed amounts, by the key of their material. */
  amounts: Record<string, string>
  notes: string
}

/**
 * The unit is that of the recipe's output; a material brings its own.
 */
interface ModeProps {
  form: FormOf<CraftingValues>
  recipe: Recipe
  unit: string
  materials: Material[]
}

const LINE = 'flex items-center justify-between gap-3 border-t border-line py-2.5'

/**
 * A material's required amount is for one run, so it is multiplied here. Without runs the line
 * shows the needs of the base recipe.
 */
const Needs = ({ material, runs = 1 }: { material: Material; runs?: number }) => (
  <div className="min-w-0">
    <div className="font-semibold">{material.name}</div>
    <div className="flex flex-wrap gap-x-3 text-note text-soft">
      <span>Requerido: {withUnit(material.required * runs, material.unit)}</span>
      <span>Disponible: {withUnit(material.available, material.unit)}</span>
    </div>
  </div>
)

/**
 * Scales the recipe to the typed quantity and compares the needs with the stock. A shortfall is
 * only shown as a badge here; it does not stop the form.
 */
export function ByProduction({ form, recipe, unit, materials }: ModeProps) {
  const quantity = positive(form.values.quantity)
  const yields = positive(recipe.yields_quantity)
  // With a yield of 20, a quantity of 30 gives 1.5 runs, and a material that needs 4 then needs 6.
  // If either number is not positive there is no factor, so the hint and the list of materials are
  // left out.
  const runs = quantity && yields && quantity / yields
  return (
    <>
      <MoneyField
        label="Cantidad a producir"
        sign={unit}
        decimals={decimalsIn(unit)}
        hint={runs && `Factor de producción: ${formatDecimals(runs, 4)}x de la receta base`}
        {...form.field('quantity')}
      />
      {runs && materials.length > 0 && (
        <div>
          <h3 className="pb-2 font-semibold">
            Materiales requeridos para {quantity.toLocaleString('es-VE')} {unit}:
          </h3>
          <ul>
            {materials.map((material) => {
              const shortfall = shortfallOf(material, runs)
              return (
                <li key={material.key} className={LINE}>
                  <Needs {...{ material, runs }} />
                  {shortfall > 0 ? (
                    <Badge tone="bad">✗ Faltan {withUnit(shortfall, material.unit)}</Badge>
                  ) : (
                    <Badge tone="good">✓ Suficiente</Badge>
                  )}
                </li>
              )
            })}
          </ul>
        </div>
      )}
    </>
  )
}

/**
 * Works the other way round: the typed amounts give the runs, and the runs give the output. While
 * no runs can be worked out the result is null and the notice stays away.
 */
export function ByIngredients({ form, recipe, unit, materials }: ModeProps) {
  // Setting amounts replaces the whole record, so a change to one material must copy the others
  // along.
  const { amounts } = form.values
  const runs = runsFromAmounts(materials, amounts)
  return (
    <>
      <div>
        <h3 className="pb-2 font-semibold">Ingredientes disponibles:</h3>
        <ul>
          {materials.map((material) => (
            <li key={material.key} className={LINE}>
              <Needs material={material} />
              <MoneyField
                isCompact
                isLabelHidden
                label={`Cantidad de ${material.name ?? ''}`}
                className="w-36 shrink-0"
                placeholder="0"
                decimals={decimalsIn(material.unit)}
                sign={material.unit}
                error={form.errorOf(`amounts.${material.key}`)}
                value={amountOf(material, amounts)}
                onChange={(amount) => form.set({ amounts: { ...amounts, [material.key]: amount } })}
              />
            </li>
          ))}
        </ul>
      </div>
      {runs !== null && (
        <Notice
          tone="good"
          title={`Producción resultante: ${withUnit(outputOf(recipe, runs), unit)}`}
        >
          Factor de producción: {formatDecimals(runs, 4)}x
        </Notice>
      )}
    </>
  )
}
