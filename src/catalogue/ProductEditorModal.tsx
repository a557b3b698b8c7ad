import { useQuery } from '@tanstack/react-query'
import { useRef, useTransition } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { decimalOf } from '@/core/typedNumbers'
import { sameId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { fieldsWhere, isSame, useForm } from '@/core/writes/useForm'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { DashboardDialogProps } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { NewCategoryModal } from './categories/NewCategoryModal'
import { Identity } from './editor/Identity'
import { JointOwners } from './editor/JointOwners'
import { Links } from './editor/Links'
import { savedGroups } from './editor/modifierGroups'
import { Modifiers } from './editor/Modifiers'
import { Pictures } from './editor/Pictures'
import { Prices, Switches } from './editor/Prices'
import {
  draftErrors,
  draftOf,
  isStoredAs,
  payloadOf,
  type ProductDraft,
  updateOf,
} from './editor/productDraft'
import { hourMissingIn } from './editor/serviceHour'
import { TierVisibility } from './editor/TierVisibility'
import { useEditProduct } from './editor/useEditProduct'
import { useFollowingPrices } from './editor/useFollowingPrices'
import { useCreateProduct, useUpdateProduct } from './productWrites'

/** What was typed. Changed options are laid over the rows that the typing began with. */
type Work = Partial<ProductDraft> & {
  knownRows?: Product['modifiers']
  /** What the same fields had held, but for those that each sale changes, too. */
  over?: Partial<ProductDraft>
}
const SOLD: readonly (keyof ProductDraft)[] = ['stock', 'groups', 'isModifiersDirty']

const NO_MODIFIERS = 'Agrega al menos un modificador o desactiva "Usa modificadores".'

export function ProductEditorModal({
  isOpen,
  onClose,
  dashboard,
  payload,
}: DashboardDialogProps<'productEditor'>) {
  const { store } = dashboard
  const products = useQuery({ ...productQueries.full(store.id), enabled: isOpen }).data ?? []
  // The fields follow the list until they are edited, so that a save doesn't undo a sale's stock.
  const listed = payload.mode === 'edit' ? payload.product : undefined
  const newName = payload.product ? null : `product:${store.id}`
  const workName = listed ? `product:${store.id}:${listed.id}` : newName
  const workFromBefore = useWorkFromBefore<Work>(workName, listed && AN_HOUR_MS)
  const { knownRows = listed?.modifiers, over = {}, ...typedBefore } = workFromBefore ?? {}
  const opened = listed && { ...listed, modifiers: knownRows }
  const edited = opened && { ...opened, ...products.find(({ id }) => sameId(id, opened.id)) }
  const others = products.filter(({ id, name }) => name && !sameId(id, edited?.id))

  // A creation that an earlier form left open is settled here too, and must not close this one,
  // unless it is the same product, which was on its way when the phone dropped the page.
  const hasSent = useRef(false)
  const create = useCreateProduct(store, ({ name }) => {
    if (hasSent.current || name === typedBefore.name?.trim()) onClose()
  })
  const update = useUpdateProduct(store)
  const offerNewPrice = useFollowingPrices(store)
  const editAnother = useEditProduct(dashboard, 'Error al cargar detalles del producto')
  const dialogs = useDialogPile<{ newCategory: void }>()
  const [isReadingPictures, whileReadingPictures] = useTransition()

  const lacksModifiers = ({ has_modifiers, isModifiersDirty, groups }: ProductDraft) =>
    has_modifiers &&
    (!edited || (isModifiersDirty && !edited.modifiers?.length)) &&
    savedGroups(groups).length === 0

  const initial = draftOf(edited ?? { is_menu_item: true, ...payload.product })
  const form = useForm({
    initial,
    // A price that somebody has set since is the newer one.
    typed: fieldsWhere(typedBefore, (name) => !(name in over) || isSame(over[name], initial[name])),
    check: draftErrors,
    isReady: !isReadingPictures && (edited !== undefined || create.open === undefined),
    send: async (typed, changes) => {
      const hour = await hourMissingIn(typed, store)
      const draft = { ...typed, ...hour }
      if (lacksModifiers(draft)) {
        toast.error(NO_MODIFIERS)
        return false
      }
      hasSent.current = !edited
      if (!edited) return create.run(payloadOf(draft, store))
      const isSaved = await update.run({
        productId: edited.id,
        data: (today) => updateOf({ ...draftOf(today), ...changes, ...hour }, store, today, opened),
        isStored: (now, sent) => isStoredAs(now, sent, store),
      })
      if (isSaved) {
        onClose()
        const [price, fires] = [decimalOf(draft.price_usdt), decimalOf(draft.price_fires)]
        // As it was opened: a save whose answer got lost has changed the price already.
        offerNewPrice([{ before: opened, price, fires }], others)
      }
      return isSaved
    },
  })

  const { pictures: _tooLarge, ...changes } = form.changes
  // A change on its way may arrive: its new options would be added once more.
  const isWork = isOpen && form.isChanged && !(listed && form.isSending)
  const isOver = (name: keyof ProductDraft) => name in changes && !SOLD.includes(name)
  useKeptWork<Work>(
    workName,
    isWork ? { ...changes, knownRows, over: listed && fieldsWhere(initial, isOver) } : null,
  )

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={edited ? 'Editar producto' : 'Nuevo producto'}
      // A price that was half typed when the phone dropped the page would pass for the stored one.
      note={edited && form.isRestored && 'Con los cambios que no guardaste'}
      width="full"
      ignoresBackdrop
      isBusy={form.isSending}
    >
      <Form form={form} className="grid grid-cols-1 gap-x-8 gap-y-5 pb-5 md:grid-cols-2">
        <div className="grid grid-cols-1 content-start gap-4">
          <Identity
            {...{ form, dashboard, others, edited }}
            onSelectProduct={editAnother}
            onRequestNewCategory={() => dialogs.open('newCategory')}
          />
          <Links form={form} />
        </div>
        <div className="grid grid-cols-1 content-start gap-4">
          <Pictures
            {...form.field('pictures')}
            version={edited?.updated_at ?? edited?.id}
            isReading={isReadingPictures}
            whileReading={whileReadingPictures}
          />
          <Prices {...{ form, dashboard }} />
          <Switches form={form} />
          <TierVisibility form={form} storeId={store.id} />
        </div>
        {form.values.has_modifiers && (
          <Modifiers form={form} linkable={others} vesPerUsdt={dashboard.vesPerUsdt} />
        )}
        <JointOwners form={form} storeId={store.id} />
      </Form>
      <DialogFooter className="flex flex-wrap justify-end gap-3 border-t border-line">
        <div className="w-full empty:hidden">
          <OpenOutcome of={create}>
            {({ name }) =>
              `${name} se envió, pero no llegó la respuesta. No lo crees de nuevo: lo estamos comprobando.`
            }
          </OpenOutcome>
        </div>
        <Button look="quiet" disabled={form.isSending} onClick={() => mayLeave() && onClose()}>
          Cancelar
        </Button>
        <Button {...form.submitButton} className="flex-1 sm:max-w-52">
          {form.isSending ? 'Guardando…' : 'Guardar cambios'}
        </Button>
      </DialogFooter>
      <PiledDialog of={dialogs} name="newCategory">
        {(control) => <NewCategoryModal {...control} store={store} />}
      </PiledDialog>
    </Dialog>
  )
}
