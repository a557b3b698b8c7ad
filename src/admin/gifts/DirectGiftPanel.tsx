/*
 * Composes a gift and sends it to one user or to a whole group. The form and the action depend on
 * each other: the form checks the fields and calls gift.run, and a successful send resets the
 * form. Choosing a receiver type also replaces the target segment, so a segment from an earlier
 * choice doesn't go along. A chosen user, by contrast, stays in the values when the type changes,
 * and it is left out only when the request is built.
 */
import { useState } from 'react'
import { http } from '@/core/net/http'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Card } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { WholeNumberField } from '@/ui/fields/WholeNumberField'
import type { DirectGift, TargetSegment } from '../giftRecords'
import { ActionButton } from '../shared/ActionButton'
import { SectionHead } from '../shared/SectionHead'
import { useAction } from '../shared/useAction'
import { USERS } from '../users/queries'
import { EMPTY, type GiftValues, RECEIVERS, textOf } from './directGift'
import { belowOne, belowZero } from './giftAmounts'
import { RecipientSearch } from './RecipientSearch'
import { DIRECT_GIFT, UntoldGifts } from './UntoldGifts'

/** Gifts for "existing" users go to those registered before this was chosen. */
const segmentFor = (type: string): TargetSegment =>
  type === 'existing_users' ? { registered_before: new Date().toISOString() } : {}

/**
 * Each entry is either false or the message for that field. A missing receiver isn't covered here;
 * the disabled send button handles that case.
 */
const check = (gift: GiftValues) => ({
  message: !gift.message && 'Escribe un mensaje',
  coins_amount: belowZero(gift.coins_amount),
  fires_amount: belowZero(gift.fires_amount),
  expires_hours: belowOne(gift.expires_hours),
})

/** Sends a gift at once, to a single user or to all users of a kind. */
export function DirectGiftPanel() {
  // Serves only as the key of RecipientSearch. Going from 0 to 1 makes React mount a new search,
  // which drops the typed text that form.reset can't reach.
  const [sentCount, setSentCount] = useState(0)
  const gift = useAction({
    on: DIRECT_GIFT,
    does: 'send',
    // Takes receiver out of the body, which carries only its id. If user 7 was picked and the type
    // then changed to a group, receiver is still set, but target_user_id is sent as null.
    send: ({ receiver, ...fields }: GiftValues) =>
      http.post('/api/gifts/send', {
        ...fields,
        target_user_id: (fields.target_type === 'single' && receiver?.id) || null,
      } satisfies DirectGift),
    refreshes: [USERS],
    find: {
      untold: 'No llegó respuesta: el regalo puede haber salido.',
      // Names the gift whose outcome is unknown. If textOf gives an empty text, the message stands
      // in for it.
      what: (sent) => textOf(sent) || sent.message,
    },
    success: '🎁 Regalo enviado exitosamente',
    failure: 'Error al enviar regalo',
    // Uses form before its declaration below. That works because this runs only after a send, when
    // both constants exist.
    onSuccess: () => {
      form.reset()
      setSentCount((count) => count + 1)
    },
  })
  // Must come after gift, since gift.run is read right here, while gift reaches form only inside a
  // callback.
  const form = useKeptForm({
    keptAs: 'direct-gift',
    lastsMs: AN_HOUR_MS,
    initial: EMPTY,
    check,
    dropsWork: true,
    send: gift.run,
  })
  const { target_type, receiver } = form.values
  // Decides both whether the user search is shown and whether the button waits for a receiver;
  // group gifts need none.
  const isSingle = target_type === 'single'
  // The same text that identifies an unanswered send, shown above the button so that the sender
  // can read what goes out. An empty text shows nothing.
  const leaves = textOf(form.values)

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
              // The key changes with each sent gift, so that the next search begins empty.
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
          <UntoldGifts />
          {leaves && <p className="font-semibold wrap-anywhere">{leaves}</p>}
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
