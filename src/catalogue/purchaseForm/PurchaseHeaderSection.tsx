/*
 * Draws the top of the purchase form: supplier and RIF, invoice number and date, tax mode and
 * notes. The fields are controlled by the form's one draft: they show a value from it and hand a
 * patch back through change, so nothing typed is kept here. Picking a supplier or typing a RIF
 * goes through a helper that works out the patch from the supplier list. The only state held here
 * is the pile of dialogs in which a supplier is created or opened.
 */
import type { ReactNode } from 'react'
import { yearDoubt } from '@/core/dates/typedYear'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import type { Supplier } from '@/store/stock/purchaseRecords'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { NewSupplierModal } from '../suppliers/NewSupplierModal'
import { isNewRif, NO_RIF, type Rif } from '../suppliers/rif'
import { RifField } from '../suppliers/RifField'
import { SupplierDetailModal } from '../suppliers/SupplierDetailModal'
import { chosenSupplier, isRifNoted, searchedRif } from './draft'
import type { PurchaseForm } from './usePurchaseInvoiceForm'

/**
 * The values are the two modes that vatOf tells apart. The const assertion keeps them as literals
 * instead of plain strings, which the draft's tax mode needs.
 */
const TAX_MODES = [
  { value: 'per_line', label: 'Por línea' },
  { value: 'global', label: 'Global' },
] as const

/**
 * The rate field is drawn in global mode only. With 16 typed there, vatOf gives 0.16 for each
 * line; in per_line mode it reads the line's own rate and ignores this one.
 */
export function PurchaseHeaderSection({ form }: { form: PurchaseForm }) {
  const { draft, change } = form
  return (
    <div className="grid items-start gap-4 md:grid-cols-[4fr_3fr_3fr]">
      <SupplierChoice form={form} />
      <Column>
        <TextField
          label="Factura"
          placeholder="N° factura"
          autoComplete="off"
          value={draft.invoiceNumber}
          onChange={(invoiceNumber) => change({ invoiceNumber })}
        />
        <TextField
          label="Fecha de la factura"
          isLabelHidden
          type="date"
          doubt={yearDoubt(draft.invoiceDate)}
          value={draft.invoiceDate}
          onChange={(invoiceDate) => change({ invoiceDate })}
        />
      </Column>
      <Column>
        <div className="flex items-end gap-2">
          <SelectField
            label="Impuesto"
            className="flex-1"
            options={TAX_MODES}
            value={draft.taxMode}
            onChange={(taxMode) => change({ taxMode })}
          />
          {draft.taxMode === 'global' && (
            <MoneyField
              isCompact
              label="% IVA"
              sign="%"
              className="w-28"
              value={draft.globalTaxRate}
              onChange={(globalTaxRate) => change({ globalTaxRate })}
            />
          )}
        </div>
        <TextArea
          label="Notas"
          isLabelHidden
          placeholder="Notas..."
          rows={2}
          value={draft.notes}
          onChange={(notes) => change({ notes })}
        />
      </Column>
    </div>
  )
}

/**
 * A grid item is by default no narrower than its content; min-w-0 lets the column shrink, so that
 * a long supplier name can't push the others aside.
 */
const Column = ({ children }: { children: ReactNode }) => (
  <div className="grid min-w-0 grid-cols-1 gap-2">{children}</div>
)

/**
 * Until the suppliers are read the list is empty, so the select has no options and the detail
 * button stays away. The pile's type ties each dialog to what it is opened with: a RIF to create,
 * a supplier to edit. A created supplier is chosen from a list of just itself, as the list read
 * earlier may not hold it yet.
 */
function SupplierChoice({ form: { store, reads, draft, change } }: { form: PurchaseForm }) {
  const dialogs = useDialogPile<{ create: Rif; edit: Supplier }>()
  const suppliers = reads.suppliers.data ?? []
  // The draft holds the id as text, because the select's option values are strings, so it is
  // matched through sameId instead of by strict equality.
  const current = suppliers.find(({ id }) => sameId(id, draft.supplierId))
  // Decides what the create dialog starts with: the typed RIF if it is new among these suppliers,
  // otherwise NO_RIF, so that a RIF already in the list isn't carried into another supplier.
  const isNew = isNewRif(draft.rif, suppliers)
  return (
    <Column>
      <SelectField
        label="Proveedor"
        placeholder="-- Seleccionar proveedor --"
        options={suppliers.map(({ id, name, tax_id }) => ({
          value: String(id),
          label: tax_id ? `${name} (${tax_id})` : name,
        }))}
        value={draft.supplierId}
        onChange={(id) => change(chosenSupplier(id, suppliers))}
      />
      <RifField
        placeholder="RIF"
        doubt={
          isRifNoted(draft, suppliers) &&
          'Ningún proveedor elegido tiene este RIF: irá en las notas.'
        }
        value={draft.rif}
        onChange={(rif) => change(searchedRif(rif, suppliers))}
      />
      <div className="-mx-4 flex justify-between">
        <Button
          look="plain"
          size="small"
          onClick={() => dialogs.open('create', isNew ? draft.rif : NO_RIF)}
        >
          + Crear proveedor
        </Button>
        {current && (
          <Button look="plain" size="small" onClick={() => dialogs.open('edit', current)}>
            Ver detalle
          </Button>
        )}
      </div>

      <PiledDialog of={dialogs} name="create">
        {(control, rif) => (
          <NewSupplierModal
            {...control}
            storeId={store.id}
            initialRif={rif}
            success="Proveedor creado correctamente"
            onCreated={(supplier) => change(chosenSupplier(String(supplier.id), [supplier]))}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(control, supplier) => (
          <SupplierDetailModal
            {...control}
            storeId={store.id}
            supplier={supplier}
            success="Proveedor actualizado correctamente"
          />
        )}
      </PiledDialog>
    </Column>
  )
}
