import { useState } from 'react'
import { isOutcomeUnknown } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Notice } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import type { DirectGift, GiftRecipient, TargetSegment } from '../giftRecords'
import { ActionButton } from '../shared/ActionButton'
import { SectionHead } from '../shared/SectionHead'
import { useAction } from '../shared/useAction'
import { USERS } from '../users/queries'
import { RecipientSearch } from './RecipientSearch'
import { belowOne, belowZero, WholeNumberField } from './WholeNumberField'

const RECEIVERS = [
  { value: 'single', label: 'Usuario Específico' },
  { value: 'all', label: 'Todos los Usuarios' },
  { value: 'first_time', label: 'Primera Vez' },
  { value: 'inactive', label: 'Usuarios Inactivos (7 días)' },
  { value: 'low_balance', label: 'Saldo Bajo' },
  { value: 'existing_users', label: 'Solo Usuarios Existentes' },
]

const EMPTY: Omit<DirectGift, 'target_user_id'> & { receiver: GiftRecipient | null } = {
  target_type: 'single',
  target_segment: {},
  receiver: null,
  message: '',
  coins_amount: 0,
  fires_amount: 0,
  expires_hours: 48,
  auto_send: false,
}

/** "Existing" are those who are there when they are chosen. */
const segmentFor = (type: string): TargetSegment =>
  type === 'existing_users' ? { registered_before: new Date().toISOString() } : {}

const check = (gift: typeof EMPTY) => ({
  message: !gift.message && 'Escribe un mensaje',
  coins_amount: belowZero(gift.coins_amount),
  fires_amount: belowZero(gift.fires_amount),
  expires_hours: belowOne(gift.expires_hours),
})

/** Sends a gift at once, to one user or to all of a kind. */
export function DirectGiftPanel() {
  // No read can tell: whoever would send it again has to know.
  const [mayBeOut, setMayBeOut] = useState(false)
  const [sentCount, setSentCount] = useState(0)
  const gift = useAction({
    on: 'direct-gift',
    does: 'send',
    send: async (body: DirectGift) => {
      try {
        await http.post('/api/gifts/send', body)
        setMayBeOut(false)
      } catch (error) {
        if (isOutcomeUnknown(error)) setMayBeOut(true)
        throw error
      }
    },
    refreshes: [USERS],
    find: { untold: 'No llegó respuesta: el regalo puede haber salido.' },
    success: '🎁 Regalo enviado exitosamente',
    failure: 'Error al enviar regalo',
    onSuccess: () => {
      form.reset()
      setSentCount((count) => count + 1)
    },
  })
  const form = useForm({
    initial: EMPTY,
    check,
    dropsWork: true,
    send: ({ receiver, ...fields }) =>
      gift.run({
        ...fields,
        target_user_id: (fields.target_type === 'single' && receiver?.id) || null,
      }),
  })
  const { target_type, receiver } = form.values
  const isSingle = target_type === 'single'

  return (
    <>
      <SectionHead title="📨 Envío Directo de Regalos" />
      <Form form={form} isClosed={gift.isClosed} className="grid items-start gap-4 lg:grid-cols-2">
        <Card className="grid gap-4">
          <SelectField
            label="Destinatario"
            options={RECEIVERS}
            hint={
              target_type === 'existing_users' &&
              'ℹ️ Este regalo solo llegará a usuarios registrados ANTES de ahora'
            }
            value={target_type}
            onChange={(type) => form.set({ target_type: type, target_segment: segmentFor(type) })}
          />
          {isSingle && (
            <RecipientSearch
              // The next gift begins with an empty search.
              key={sentCount}
              chosen={receiver}
              onChoose={(user) => form.set({ receiver: user })}
            />
          )}
        </Card>
        <Card className="grid gap-4">
          <TextArea
            label="Mensaje *"
            placeholder="¡Gracias por ser parte de TarvoQOR! Este es un regalo especial para ti..."
            {...form.field('message')}
          />
          <div className="grid grid-cols-2 gap-4">
            <WholeNumberField label="Coins" empty={0} {...form.field('coins_amount')} />
            <WholeNumberField label="Fires" empty={0} {...form.field('fires_amount')} />
          </div>
          <div className="grid items-end gap-4 sm:grid-cols-2">
            <WholeNumberField
              label="Expira en (horas)"
              empty={EMPTY.expires_hours}
              {...form.field('expires_hours')}
            />
            <Checkbox label="Acreditar automáticamente" {...form.toggle('auto_send')} />
          </div>
          {mayBeOut && (
            <Notice tone="warning" title="Este regalo puede haber salido">
              No llegó respuesta. Si lo envías otra vez, puede llegar dos veces: pregunta antes a
              quien lo recibe.
            </Notice>
          )}
          <ActionButton
            of={gift}
            form={form}
            whom={null}
            busy="Enviando..."
            disabled={isSingle && !receiver}
          >
            Enviar Regalo
          </ActionButton>
        </Card>
      </Form>
    </>
  )
}
