/*
 * Verifies a customer by a code sent to the phone or the e-mail address. The chosen channel
 * decides which request sends the code, and it goes along when the code is confirmed. Asking for a
 * code reveals the field to type it in; an accepted code refreshes the customer reads and closes
 * the dialog. If the answer to the confirmation is lost, isVerified looks the customer up to find
 * out what happened.
 */
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import {
  type Customer,
  customerQueries,
  readsOfCustomers,
  searchTextOf,
} from '@/store/people/customers'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/fields/CodeField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

const CHANNELS = [
  { value: 'phone', label: 'SMS' },
  { value: 'email', label: 'Email' },
] as const

export function VerifyCustomerModal({
  storeId,
  customer,
  ...control
}: DialogControl & { storeId: WireId; customer: Customer }) {
  // Starts as "phone" even for a customer who only has an e-mail address. The label then asks for
  // a choice, and the send button is off until "email" is picked.
  const [channel, setChannel] = useState<'phone' | 'email'>('phone')
  const [asksForCode, setAsksForCode] = useState(false)
  // Sending a code adds the channel to this path, as in ".../verify-phone"; confirming posts to
  // the path as it is.
  const path = apiPath`/api/store/${storeId}/customers/${customer.id ?? customer.user_id}/verify`
  const sendCode = useWrite({
    send: () => http.post(`${path}-${channel}`),
    refreshes: { nothingBecause: 'only the confirmed code changes the customer' },
    success: 'Código enviado',
    failure: 'Error al enviar código',
  })
  /** Checks after a lost answer whether the code was accepted: it can't be used again. */
  const isVerified = async () => {
    const search = searchTextOf(customer) ?? ''
    // The customer's own search text should bring the row onto this single page of 20. If it isn't
    // there, now is undefined and the code doesn't count as accepted.
    const found = { page: 1, limit: 20, search, status: 'all', source: '', tier_id: '' }
    const { clients } = await storedNow(customerQueries.page(storeId, found))
    const now = clients?.find(({ user_id }) => sameId(user_id, customer.user_id))
    // Both fields are about the phone, so they prove nothing about a code sent by e-mail.
    return channel === 'phone' && (now?.is_phone_verified || now?.verified_phone_at)
  }
  const confirm = useWrite({
    send: (code: string) => orFoundInPlace(http.post<unknown>(path, { channel, code }), isVerified),
    refreshes: readsOfCustomers(storeId),
    success: 'Verificación exitosa',
    failure: {
      refused: 'Código incorrecto o expirado',
      otherwise: 'No se pudo verificar el código',
    },
    onSuccess: control.onClose,
  })
  const form = useForm({
    initial: { code: '' },
    dropsWork: true,
    send: ({ code }) => {
      if (code) return confirm.run(code)
      toast.error('Ingresa el código')
      return false
    },
  })
  // Without a phone and an e-mail address this is empty, and a sentence takes the place of the
  // choice.
  const channels = CHANNELS.filter(({ value }) => customer[value])
  return (
    <Dialog
      {...control}
      title="Verificar Cliente"
      note={customer.display_name || customer.username}
    >
      <div className="grid gap-4">
        {channels.length === 0 ? (
          <p className="text-soft">Este cliente no tiene teléfono ni correo.</p>
        ) : (
          <SegmentedChoice
            label={
              customer[channel]
                ? `Enviar a ${customer[channel]}`
                : 'Elige por dónde enviar el código'
            }
            options={channels}
            value={channel}
            onChange={(next) => {
              // A code belongs to the channel it was sent through, while confirm sends the current
              // one. A switch therefore hides the code field until a code is requested again.
              setChannel(next)
              setAsksForCode(false)
            }}
          />
        )}
        <Button
          look={asksForCode ? 'quiet' : 'main'}
          disabled={!customer[channel]}
          isBusy={sendCode.isRunning}
          onClick={() => {
            // The code may arrive even if the answer to the request is lost.
            setAsksForCode(true)
            void sendCode.run()
          }}
        >
          {sendCode.isRunning ? 'Enviando...' : 'Enviar código de verificación'}
        </Button>
        {asksForCode && (
          <Form form={form}>
            <CodeField label="Código" placeholder="Código de 6 dígitos" {...form.field('code')} />
            <Button {...form.submitButton}>
              {confirm.isRunning ? 'Verificando...' : 'Confirmar'}
            </Button>
          </Form>
        )}
      </div>
    </Dialog>
  )
}
