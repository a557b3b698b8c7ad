/*
 * Creates or edits a production recipe in a dialog, with a draft that is kept under a name of its
 * own. The stock lists load first, then the form starts from the stored recipe, or from an empty
 * draft for a new one. On saving, the form gives only its changes, which are laid over a fresh
 * reading of the recipe and sent as a whole. An edit and a creation recover from a lost answer in
 * different ways, so their paths must stay apart.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { inventoryPath, inventoryQueries, recipePath } from '@/store/stock/inventoryQueries'
import type { Recipe, RecipeDetail } from '@/store/stock/inventoryRecords'
import { STOCK_UNITS } from '@/store/stock/stockUnits'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Loaded } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { QuantityField } from '../inventory/QuantityField'
import { type Stock, STOCK_FAILURE, useStock } from '../inventory/useStock'
import {
  bodyOf,
  checkRecipe,
  draftOf,
  type RecipeDraft,
  stockNote,
  technicalYieldOf,
} from './recipeDraft'
import { ComponentFields, TargetFields } from './RecipeFields'

interface EditorProps extends DialogControl {
  storeId: WireId
  /** Null for a new recipe. */
  recipe: Recipe | null
  /**
   * Called with the stored recipe, not with what is typed in the form.
   */
  onRequestCraft: (recipe: Recipe) => void
}

/**
 * RecipeForm is mounted only after both stock lists have loaded, so its fields can count on them.
 */
export function ProductionRecipeModal(editor: EditorProps) {
  const stock = useStock(editor.storeId)
  return (
    <Dialog
      isOpen={editor.isOpen}
      onClose={editor.onClose}
      width="columns"
      title={editor.recipe ? 'Editar receta de producción' : 'Nueva receta de producción'}
    >
      <Loaded read={stock} failure={STOCK_FAILURE}>
        {(lists) => <RecipeForm {...editor} stock={lists} />}
      </Loaded>
    </Dialog>
  )
}

/**
 * Fields of the detail win over those of the list. Without a detail the result is a copy of the
 * listed recipe, and its items are replaced only if the detail brings some.
 */
const withDetail = (listed: Recipe, { recipe, items }: RecipeDetail = {}): Recipe => ({
  ...listed,
  ...recipe,
  items: items ?? listed.items,
})

/** The stored recipe; until it is read, or if that fails, the list's copy. */
function useStoredRecipe(storeId: WireId, listed: Recipe | null) {
  // A new recipe has no id; the query is then switched off, so the empty id is never requested.
  const { data, error, isLoading } = useQuery({
    ...inventoryQueries.recipe(storeId, listed?.id ?? ''),
    enabled: listed !== null,
  })
  // An effect reports an error once, when it appears, and not again on later renders.
  useEffect(() => {
    if (error) showFailure(error, 'No se pudo cargar el detalle de la receta de producción')
  }, [error])
  return { stored: listed && withDetail(listed, data), isLoading }
}

/**
 * Holds the draft, the saving and the warning about a name in use. Everything left in the props,
 * here the two callbacks, is gathered in "on".
 */
function RecipeForm({ storeId, recipe, stock, isOpen, ...on }: EditorProps & { stock: Stock }) {
  const { stored, isLoading } = useStoredRecipe(storeId, recipe)
  const saving = useWrite({
    // Receives only the fields that were changed, not the whole draft.
    send: (changes: Partial<RecipeDraft>) => {
      // Builds the full body from the recipe as it is today, with the changes on top. If a
      // colleague has set the yield to 18 and this form changed only the name, the body carries
      // the new name and the 18. The stored metadata is passed on as well.
      const bodyOver = (today: Recipe | null) =>
        bodyOf({ ...draftOf(today), ...changes }, today?.metadata)
      if (recipe) {
        // Replacing a recipe twice with the same body leaves one recipe, so an edit may be
        // repeated. The reading sits inside the function, so a repeat builds its body from the
        // recipe as it is then.
        return orSentAgain(async () => {
          // The whole recipe is sent, so it is made from the stored one: others may have corrected it.
          const reading = storedNow(inventoryQueries.recipe(storeId, recipe.id))
          // If the stored recipe can't be read, the form's copy from the list is saved.
          const today = withDetail(stored ?? recipe, await reading.catch(() => undefined))
          return http.put(recipePath(storeId, recipe.id), bodyOver(today))
        })
      }
      // A repeated creation could leave two recipes, so this one is looked for by its name in the
      // list of recipes instead.
      const body = bodyOver(null)
      return orFoundAsNew(
        http.post(`${inventoryPath(storeId)}/production/recipes`, body),
        body.name,
        inventoryQueries.recipes(storeId),
      )
    },
    refreshes: [inventoryQueries.recipes(storeId).queryKey],
    success: `Receta de producción ${recipe ? 'actualizada' : 'creada'}`,
    failure: `Error al ${recipe ? 'actualizar' : 'crear'} receta de producción`,
    onSuccess: on.onClose,
  })
  // The key keeps drafts apart by store and recipe, and all new recipes of a store share one. A
  // draft of an existing recipe lasts an hour; a new one gets the default time. The form is not
  // ready until the detail has been read or has failed, as its initial values may change until
  // then.
  const form = useKeptForm({
    keptAs: `recipe:${storeId}:${recipe?.id ?? 'new'}`,
    lastsMs: recipe ? AN_HOUR_MS : undefined,
    isOpen,
    initial: draftOf(stored),
    check: checkRecipe,
    // The first argument, the whole draft, is dropped on purpose: sending it would overwrite
    // fields that others have changed since.
    send: (_, changes) => saving.run(changes),
    isReady: isOpen && !isLoading,
  })
  // Serves the warning about a name in use. Names are compared exactly after trimming the typed
  // one, the recipe itself is skipped, and until the list has loaded there is no warning.
  const recipes = useQuery(inventoryQueries.recipes(storeId))
  // A new recipe is in the list already while its form closes, and would count as its own twin.
  const hasTwin =
    isOpen &&
    recipes.data?.some(
      ({ id, name }) => name === form.values.name.trim() && !sameId(id, recipe?.id),
    )

  // Cancelling and going on to craft both pass through form.leave, so the form takes part before
  // the dialog goes. A successful save closes the dialog directly.
  return (
    <Form form={form} className="grid grid-cols-1 gap-5">
      {stored && (
        <div className="flex flex-wrap items-center gap-3">
          <Button
            look="quiet"
            size="small"
            onClick={() => form.leave(() => on.onRequestCraft(stored))}
          >
            Craftear con esta receta
          </Button>
          <p role="status" className="text-note text-soft">
            {isLoading ? 'Cargando detalle de receta...' : form.isRestored && UNSAVED}
          </p>
        </div>
      )}
      <div className="grid items-start gap-4 md:grid-cols-2 md:gap-x-6">
        <div className="grid min-w-0 gap-4">
          <TextField
            label="Nombre de la receta"
            required
            doubt={hasTwin && 'Ya tienes una receta con este nombre.'}
            {...form.field('name')}
          />
          <TargetFields {...{ form, stock }} />
          <div className="grid grid-cols-2 gap-3">
            <QuantityField
              label="Rendimiento"
              unit={form.values.yieldsUnit}
              {...form.field('yieldsQuantity')}
            />
            <SelectField label="Unidad" options={STOCK_UNITS} {...form.field('yieldsUnit')} />
          </div>
          <p className="text-note text-soft empty:hidden">
            {stockNote(form.values, stock.products)}
          </p>
        </div>
        <div className="grid min-w-0 gap-4">
          <TextArea label="Descripción (opcional)" {...form.field('description')} />
          <TextArea
            label="Notas de rendimiento (opcional)"
            placeholder="Ej: 22 kg de tomate fresco generan 18 L de salsa terminada."
            {...form.field('yieldNotes')}
          />
        </div>
      </div>
      <Notice title="Rendimiento técnico">
        {technicalYieldOf(form.values) ??
          'Agrega componentes con unidades de peso o volumen y completa el rendimiento para ver la relación.'}
      </Notice>
      <ComponentFields {...{ form, stock }} />
      <DialogActions>
        <Button look="quiet" onClick={() => form.leave(on.onClose)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>
          {form.isSending ? 'Guardando…' : recipe ? 'Guardar receta' : 'Crear receta'}
        </Button>
      </DialogActions>
    </Form>
  )
}
