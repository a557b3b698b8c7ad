/*
 * Shows a store's categories in one dialog, with a form for a new one above the list of those that
 * exist. The list comes from `dashboard` and isn't read here, so a new category shows once the
 * dashboard passes on a new list.
 */
import { Form } from '@/core/writes/Form'
import type { DashboardDialogProps } from '@/store/dashboard'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { CategoryList } from './categories/CategoryList'
import { useNewCategoryForm } from './categories/categoryWrites'

export const CategoryManagerModal = ({
  isOpen,
  onClose,
  dashboard: { store, categories },
}: DashboardDialogProps<'categoryManager'>) => (
  <Dialog {...{ isOpen, onClose }} title="Categorías" width="wide">
    <p className="text-soft">
      Administra las categorías de tu tienda. Si borras una categoría, los productos que la usan
      pasarán a <b className="text-ink">Sin categoría</b>.
    </p>
    <NewCategory store={store} />
    <CategoryList {...{ store, categories }} />
  </Dialog>
)

/**
 * Has a component of its own so that the state of the form lives here, and typing a name doesn't
 * draw the whole list again.
 */
function NewCategory({ store }: { store: Store }) {
  // The hook gets the store and does the writing; this component only binds its `name` and
  // `sortOrder` to the fields.
  const form = useNewCategoryForm(store)
  return (
    <Form
      form={form}
      label="Crear nueva categoría"
      className="my-4 grid grid-cols-[1fr_5.5rem] items-start gap-3 rounded-card border border-line p-4 sm:grid-cols-[1fr_5.5rem_auto]"
    >
      <h3 className="col-span-full font-semibold">Crear nueva categoría</h3>
      <TextField
        label="Nombre"
        placeholder="Ej: Entradas, Pastas, Bebidas"
        {...form.field('name')}
      />
      <TextField label="Orden" type="number" {...form.field('sortOrder')} />
      <Button {...form.submitButton} className="max-sm:col-span-full sm:mt-6">
        {form.isSending ? 'Creando…' : 'Crear categoría'}
      </Button>
    </Form>
  )
}
