/*
 * Shows toasts and a pile of three dialogs: a list of invoices, one invoice, and the confirmation
 * to void it. One pile object opens and closes them by name and hands the chosen invoice from each
 * step to the next. Nothing is really voided.
 */
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { List, ListRow } from '@/ui/lists/List'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { Dialog, DialogActions, DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

/**
 * The numbers are strings because a numeric value would lose the leading zeros: 0000041 would
 * become 41. They also serve as row keys, as do the lines within an invoice, so neither may
 * repeat.
 */
const INVOICES = [
  { number: '0000041', customer: 'María Pérez', lines: ['2 cachitos', '1 café marrón'] },
  { number: '0000042', customer: 'Luis Rojas', lines: ['1 pan de jamón'] },
]
/**
 * Derived from the samples, so a field added to them reaches the dialogs' types too.
 */
type Invoice = (typeof INVOICES)[number]

/**
 * Fires all three in one call, to show how several toasts look together.
 */
function showToasts(): void {
  toast.success('Pago recibido')
  toast.error('No se pudo imprimir')
  // The action has to have a handler, but this one does nothing.
  toast('Pedido listo', { action: { label: 'Ver', onClick: () => undefined } })
}

/**
 * The invoice travels as the argument of open and openOver, so no dialog has to look it up again.
 */
export function Dialogs() {
  // Maps each dialog's name to what it must be opened with. The key "void" is a dialog's name,
  // while the type void means that the list takes nothing.
  const dialogs = useDialogPile<{ list: void; invoice: Invoice; void: Invoice }>()
  return (
    <Section title="Diálogos y avisos">
      <Card className="flex flex-wrap gap-3">
        <Button look="quiet" onClick={() => dialogs.open('list')}>
          Pila de diálogos
        </Button>
        <Button look="quiet" onClick={showToasts}>
          Avisos
        </Button>
      </Card>

      <PiledDialog of={dialogs} name="list">
        {(control) => (
          <Dialog {...control} title="Facturas">
            <List>
              {INVOICES.map((invoice) => (
                <ListRow
                  key={invoice.number}
                  title={`Factura #${invoice.number}`}
                  note={invoice.customer}
                  onPress={() => dialogs.open('invoice', invoice)}
                />
              ))}
            </List>
          </Dialog>
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="invoice">
        {(control, invoice) => (
          <Dialog {...control} title={`Factura #${invoice.number}`} width="columns">
            <DialogColumns aside={<Card>Cliente: {invoice.customer}</Card>}>
              <List>
                {invoice.lines.map((line) => (
                  <ListRow key={line} title={line} />
                ))}
              </List>
            </DialogColumns>
            <DialogActions>
              <Button look="danger" onClick={() => dialogs.openOver('void', invoice)}>
                Anular
              </Button>
            </DialogActions>
          </Dialog>
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="void">
        {(control, { number }) => (
          <ConfirmDialog
            {...control}
            title={`¿Anular la factura #${number}?`}
            confirmLabel="Anular"
            isDangerous
            onConfirm={() => {
              // Closes the confirmation itself; the next call names the invoice dialog beneath it.
              control.onClose()
              // Without this, the invoice just confirmed as void would stay in the pile.
              dialogs.close('invoice')
            }}
          >
            Se emitirá una nota de crédito.
          </ConfirmDialog>
        )}
      </PiledDialog>
    </Section>
  )
}
