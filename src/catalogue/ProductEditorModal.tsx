/*
 * Creates a product or edits a stored one in a single full-width form. `useProductForm` holds the
 * values and decides from the payload which of the two it is: `edited` is set only for a stored
 * product and drives the title, the notes and the picture version. The sections bind to that one
 * form, and the editor for modifiers shows only while `has_modifiers` is on. `create` tracks a new
 * product whose answer didn't arrive, so that the user is told not to create it twice.
 */
import { useTransition } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { UNSAVED } from '@/core/writes/useKeptForm'
import type { DashboardDialogProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { NewCategoryModal } from './categories/NewCategoryModal'
import { Identity } from './editor/Identity'
import { JointOwners } from './editor/JointOwners'
import { Links } from './editor/Links'
import { Modifiers } from './editor/Modifiers'
import { Pictures } from './editor/Pictures'
import { Prices, Switches } from './editor/Prices'
import { TierVisibility } from './editor/TierVisibility'
import { useEditProduct } from './editor/useEditProduct'
import { useProductForm } from './editor/useProductForm'

export function ProductEditorModal({
  isOpen,
  onClose,
  dashboard,
  payload,
}: DashboardDialogProps<'productEditor'>) {
  const { store } = dashboard
  // `Pictures` starts the reading through `whileReadingPictures`, and the flag goes both to it and
  // to the form, so the form knows that pictures are still on their way.
  const [isReadingPictures, whileReadingPictures] = useTransition()
  // `others` serves two sections: `Identity` gets it along with the edited product, and
  // `Modifiers` offers it as products to link.
  const { form, isSent, edited, others, create } = useProductForm(store, payload, {
    isOpen,
    onClose,
    isReadingPictures,
  })
  // Lets `Identity` switch the editor to another product; the text is the message for when its
  // details can't be loaded.
  const editAnother = useEditProduct(dashboard, 'Error al cargar detalles del producto')
  // `void` means that the dialog for a new category opens without a payload.
  const dialogs = useDialogPile<{ newCategory: void }>()

  // The footer and the dialog for a new category stand outside `Form`. HTML doesn't allow a form
  // within a form, and React passes a submit up to the parents of a component, so a form nested
  // there could submit the product too. The submit button therefore depends on what
  // `form.submitButton` carries to reach its form. Cancelling closes only if `mayLeave` agrees.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={edited ? 'Editar producto' : 'Nuevo producto'}
      // Says that restored fields aren't saved: a half-typed price would pass for the stored one.
      note={edited && form.isRestored && UNSAVED}
      width="full"
      ignoresBackdrop
      isBusy={form.isSending}
    >
      <Form
        form={form}
        isClosed={isSent}
        className="grid grid-cols-1 gap-x-8 gap-y-5 pb-5 md:grid-cols-2"
      >
        {/* Offers to start anew, so that the next product doesn't take over the SKU and stock of this one. */}
        {!edited && form.isRestored && (
          <div className="flex flex-wrap items-center md:col-span-2">
            <p className="text-coin">Sigues con lo que dejaste.</p>
            <Button look="plain" size="small" onClick={form.reset}>
              Empezar de cero
            </Button>
          </div>
        )}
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
