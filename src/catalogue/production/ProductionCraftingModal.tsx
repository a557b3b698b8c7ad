/*
 * Lets staff pick a recipe, size a batch by output or by ingredients, and start it. The outer
 * dialog loads the stock lists and holds the chosen recipe; the inner form exists only once those
 * lists are there. Lists, recipe and inventory snapshot are combined into materials on render, and
 * these feed the fields, the check and the quantity that is sent. Picking another recipe has to
 * reset the form and the choice together.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { positive, toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { ClosableFields, Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { type FormErrors, useForm } from '@/core/writes/useForm'
import type { Store } from '@/store/records'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import type { Recipe } from '@/store/stock/inventoryRecords'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextArea } from '@/ui/fields/TextField'
import { hasFailed, Loaded } from '@/ui/lists/Loaded'
import { Dialog, DialogActions, DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { withUnit } from '../inventory/quantities'
import { type Stock, STOCK_FAILURE, useStock } from '../inventory/useStock'
import { type Material, materialsOf, mostRuns, outputOf, runsFromAmounts } from './crafting'
import { ByIngredients, ByProduction, type CraftingValues } from './CraftingModes'
import { RecipePicker } from './RecipePicker'
import { describeBatch, useBatch } from './useBatch'

/**
 * The values must match the modes of CraftingValues, as the choice is written straight into the
 * form.
 */
const MODES = [
  { value: 'byProduction', label: 'Por cantidad a producir' },
  { value: 'byIngredients', label: 'Por ingredientes disponibles' },
] as const

/**
 * Starts at one run: the quantity is the recipe's own yield, or blank if that is not a number.
 * Notes are left out, so those already typed survive a change of recipe.
 */
const startOf = ({ yields_quantity }: Recipe): Omit<CraftingValues, 'notes'> => ({
  mode: 'byProduction',
  quantity: String(toNumber(yields_quantity, '')),
  amounts: {},
})

/**
 * Checks only the mode in use. In the other mode, leftover values can't block the sending.
 */
function errorsOf(values: CraftingValues, materials: Material[]): FormErrors<CraftingValues> {
  if (values.mode === 'byProduction') {
    return { quantity: !positive(values.quantity) && 'La cantidad a producir debe ser mayor a 0' }
  }
  // The keys have the form that ByIngredients asks for in errorOf. Stock below zero counts as
  // zero: with -2 available, an empty field would otherwise be reported as too much, since 0 is
  // more than -2.
  return Object.fromEntries(
    materials.map(({ key, available, unit }) => [
      `amounts.${key}`,
      toNumber(values.amounts[key]) > Math.max(0, available) &&
        `Solo hay ${withUnit(available, unit)}`,
    ]),
  )
}

export function ProductionCraftingModal({
  store,
  recipe: first,
  isOpen,
  onClose,
}: DialogControl & { store: Store; recipe: Recipe }) {
  // The prop only gives the first recipe. After that the picker decides, and a new prop has no
  // effect while the dialog stays mounted.
  const [recipe, onSelectRecipe] = useState(first)
  const stock = useStock(store.id)
  return (
    <Dialog
      {...{ isOpen, onClose }}
      width="columns"
      title="Centro de crafteo"
      note={recipe.name || 'Receta de producción'}
    >
      <Loaded read={stock} failure={STOCK_FAILURE}>
        {(lists) => (
          <CraftingForm {...{ store, recipe, onSelectRecipe, isOpen, onClose }} stock={lists} />
        )}
      </Loaded>
    </Dialog>
  )
}

function CraftingForm({
  store,
  stock,
  recipe,
  onSelectRecipe,
  isOpen,
  onClose,
}: DialogControl & {
  store: Store
  stock: Stock
  recipe: Recipe
  onSelectRecipe: (recipe: Recipe) => void
}) {
  const { data: recipes } = useQuery(inventoryQueries.recipes(store.id))
  const snapshot = useQuery(inventoryQueries.snapshot(store.id))
  const batch = useBatch(store, onClose)
  // Until the snapshot arrives, or if it fails, the materials are built from an empty one.
  const materials = materialsOf(recipe, stock, snapshot.data ?? {})
  // The maximum needs both halves of the snapshot. With one missing it stays null and the notice
  // leaves it out.
  const most = snapshot.data?.ingredients && snapshot.data.products ? mostRuns(materials) : null
  const unit = recipe.yields_unit || 'unit'

  const form = useForm<CraftingValues>({
    initial: { ...startOf(recipe), notes: '' },
    check: (values) => errorsOf(values, materials),
    // Only the recipe, the quantity and the notes go to the batch; the amounts typed per
    // ingredient serve to work out the quantity. Notes of nothing but spaces are sent as null.
    send: ({ mode, amounts, notes, ...typed }) => {
      const quantity =
        mode === 'byProduction'
          ? toNumber(typed.quantity)
          : outputOf(recipe, runsFromAmounts(materials, amounts) ?? 0)
      // With no ingredient amounts typed, the check finds no error. Runs of null then make the
      // quantity 0, which is stopped here with a message.
      if (quantity > 0) return batch.run({ recipe, quantity, notes: notes.trim() || null })
      toast.error('Debe seleccionar cantidades de ingredientes válidas')
      return false
    },
    isReady: isOpen && !snapshot.isLoading && !batch.open,
    dropsWork: true,
  })
  // The two modes are different components, so a switch mounts new fields. The quantity survives
  // because the form holds it, while the amounts are cleared by the switch itself.
  const Mode = form.values.mode === 'byProduction' ? ByProduction : ByIngredients

  // Amounts are keyed by material, so those of the old recipe must not stay for the next. The
  // stock is read again too; until the answer comes, the materials are measured against the
  // snapshot at hand.
  const select = (next: Recipe) => {
    form.set(startOf(next))
    onSelectRecipe(next)
    void snapshot.refetch()
  }

  return (
    <Form form={form} className="grid grid-cols-1">
      <ClosableFields isClosed={batch.isClosed}>
        <DialogColumns
          aside={
            <>
              {recipes && recipes.length > 0 && (
                <RecipePicker recipes={recipes} current={recipe} onSelect={select} />
              )}
              <Notice title={`Rendimiento base: ${withUnit(recipe.yields_quantity, unit)}`}>
                {most !== null && (
                  <>
                    Producción máxima disponible:{' '}
                    <b className="whitespace-nowrap">{withUnit(outputOf(recipe, most), unit)}</b>{' '}
                    <span className="text-note text-soft">
                      (basado en ingredientes disponibles)
                    </span>
                  </>
                )}
              </Notice>
              {hasFailed(snapshot) && (
                <Notice tone="bad">No se pudo cargar el inventario actual</Notice>
              )}
            </>
          }
        >
          <SegmentedChoice
            isLabelHidden
            label="Modo"
            className="text-note"
            options={MODES}
            value={form.values.mode}
            onChange={(mode) => form.set({ mode, amounts: {} })}
          />
          <Mode {...{ form, recipe, unit }} materials={snapshot.isLoading ? [] : materials} />
          {snapshot.isLoading && <p className="text-soft">Cargando inventario...</p>}
          <TextArea
            label="Notas del lote (opcional)"
            placeholder="Ej: Salsa napolitana Quindara 04 – lote especial para promo."
            rows={2}
            {...form.field('notes')}
          />
        </DialogColumns>
      </ClosableFields>
      <div className="pt-4 empty:hidden">
        <OpenOutcome of={batch}>{describeBatch}</OpenOutcome>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>{form.isSending ? 'Crafteando…' : 'Craftear ahora'}</Button>
      </DialogActions>
    </Form>
  )
}
