/*
 * Records stock that leaves as a gift or a loss, confirmed with the store's PIN. The form's
 * values, the chosen product and the PIN, typed or remembered, go through `movementOf`, which
 * gives either a movement to send or a message to show. `recording` sends the movement and closes
 * the dialog on success. The PIN is remembered only after a success and forgotten after a refusal
 * or failure, so a wrong one isn't offered again.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { ClosableFields, Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { DashboardDialogProps } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import type { Product } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Loaded } from '@/ui/lists/Loaded'
import { sortRows } from '@/ui/lists/tableColumns'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { FRESH_MOVEMENT, type GiftLossValues, movementOf } from './inventory/giftLoss'
import { useGiftLoss } from './inventory/useGiftLoss'
import { useRememberedPin } from './inventory/useRememberedPin'

/**
 * The values go into the movement and the labels are for the user. `as const` keeps the values as
 * exact literals instead of plain strings.
 */
const TYPES = [
  { value: 'gift', label: 'Regalo' },
  { value: 'loss', label: 'Pérdida' },
] as const

/** Sorted by name, as a store may have thousands and a phone can't search in a choice. */
const choicesOf = (products: Product[]) =>
  sortRows(products, ({ name }) => name)
    .filter(({ product_type }) => product_type !== 'service')
    .map(({ id, name, stock }) => ({
      value: String(id),
      label: `${name || 'Producto'} (stock: ${toNumber(stock).toLocaleString('es-VE')})`,
    }))

/** It stays mounted as long as the dashboard, so that the remembered PIN stays too. */
export function GiftLossModal({ dashboard, isOpen, onClose }: DashboardDialogProps<'giftLoss'>) {
  const { store } = dashboard
  // As the dialog stays mounted while closed, `enabled` keeps the products from being read before
  // somebody opens it.
  const products = useQuery({ ...productQueries.light(store.id), enabled: isOpen })
  const pin = useRememberedPin()
  // Compared with false because the status is undefined until it has loaded, and the hint about a
  // missing PIN must not flash up meanwhile.
  const lacksPin =
    useQuery({ ...storeQueries.pinStatus(store.id), enabled: isOpen }).data?.has_pin === false
  // True once the user prefers to type a PIN although one is held. The field then shows, and
  // `record` passes over the remembered PIN.
  const [typesPin, setTypesPin] = useState(false)

  const recording = useGiftLoss(store, { onSuccess: onClose, onFailure: pin.forget })
  const record = async (values: GiftLossValues) => {
    // The form holds the id as text, so `sameId` compares it. Without a choice the product is
    // undefined, and `movementOf` has to deal with that.
    const product = products.data?.find(({ id }) => sameId(id, values.productId))
    const movement = movementOf(values, product, typesPin ? null : pin.read())
    // A string is the reason why there is no movement. It is shown, nothing is sent, and false
    // tells the form that the sending failed.
    if (typeof movement === 'string') {
      toast.error(movement)
      pin.forget()
      return false
    }
    const isRecorded = await recording.run(movement)
    // Remembers the PIN that was actually sent, whichever way it came, and only now that the
    // movement was accepted with it.
    if (isRecorded) pin.remember(movement.store_pin)
    return isRecorded
  }
  // The PIN is left out of `keepsOnly`, so it isn't kept with the other fields, and a user who
  // comes back to a kept form has to enter it again.
  const form = useKeptForm({
    // Staff may leave to ask the owner for the PIN in a chat, and the phone may drop the page.
    keptAs: `gift-loss:${store.id}`,
    lastsMs: AN_HOUR_MS,
    keepsOnly: ['productId', 'type', 'qty', 'note'],
    isOpen,
    initial: FRESH_MOVEMENT,
    send: record,
    // While the dialog fades out after a success, a second tap must not record the movement again.
    isReady: isOpen && recording.open === undefined,
    dropsWork: true,
  })
  // Closing doesn't unmount the dialog, so the fields and `typesPin` would carry over to the next
  // opening. It runs from `onClosed` and not from `onClose`, so the fields don't go blank while
  // the dialog is still fading out.
  const startAnew = () => {
    form.reset()
    setTypesPin(false)
  }

  // The notice about an unanswered movement stands outside `Loaded`, so that it shows even while
  // the products are loading or couldn't be read.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title="Regalos / Pérdidas"
      note="Inventario"
      onClosed={startAnew}
    >
      <div className="mb-4 empty:hidden">
        <OpenOutcome of={recording}>
          {({ qty }) =>
            `La salida de ${qty} del stock se envió, pero no llegó la respuesta. No la registres de nuevo: lo estamos comprobando.`
          }
        </OpenOutcome>
      </div>
      <Loaded read={products} failure="No pudimos cargar los productos">
        {(rows) => (
          <Form form={form}>
            <ClosableFields isClosed={recording.isClosed}>
              <SelectField
                label="Producto"
                placeholder="Selecciona un producto"
                options={choicesOf(rows)}
                {...form.field('productId')}
              />
              <div className="grid grid-cols-2 gap-3">
                <SelectField label="Tipo" options={TYPES} {...form.field('type')} />
                <MoneyField
                  isCompact
                  label="Cantidad"
                  placeholder="1"
                  decimals={0}
                  {...form.field('qty')}
                />
              </div>
              <TextArea
                label="Nota (opcional)"
                placeholder="Motivo o detalle…"
                rows={2}
                {...form.field('note')}
              />
              {pin.isHeld && !typesPin ? (
                <p className="flex items-center justify-between gap-3 text-soft">
                  Clave recordada por 1 minuto
                  <Button look="plain" size="small" onClick={() => setTypesPin(true)}>
                    Usar otra
                  </Button>
                </p>
              ) : (
                <TextField
                  label="Clave de tienda"
                  type="password"
                  // Keeps the browser from filling in the password of the user's account.
                  autoComplete="one-time-code"
                  placeholder="Ingresa la clave"
                  hint={
                    lacksPin &&
                    'La tienda aún no tiene una: créala en «Configuración», o pídela a quien la administra.'
                  }
                  {...form.field('pin')}
                />
              )}
            </ClosableFields>
            <DialogActions>
              <Button look="quiet" onClick={onClose}>
                Cancelar
              </Button>
              <Button {...form.submitButton}>
                {form.isSending ? 'Registrando…' : 'Confirmar'}
              </Button>
            </DialogActions>
          </Form>
        )}
      </Loaded>
    </Dialog>
  )
}
