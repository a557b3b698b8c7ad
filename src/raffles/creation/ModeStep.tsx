/*
 * Draws the step for how a raffle is paid: a price per number in fires, or a prize with its value,
 * picture, winners and payment details. Company raffles can't pick fires. The entries live in the
 * wizard's form, and the bank account is one nested object within it. The price shown to buyers is
 * derived from the draft, not typed here.
 */
import { formatAmount, formatShortAmount } from '@/core/format'
import { positive } from '@/core/numbers'
import { Notice } from '@/ui/Badge'
import { MoneyField } from '@/ui/fields/MoneyField'
import { NumberField } from '@/ui/fields/NumberField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { WithdrawalGoalsNotice } from '@/wallet/WithdrawalGoalsNotice'
import { RAFFLE_FIRES_PER_USD, RAFFLE_MODE_NAMES } from '../constants'
import { ACCOUNT_TYPE_OPTIONS, BANK_OPTIONS, fullBankName } from '../purchase/bankAccount'
import type { RaffleBankingInfo } from '../records'
import { fieldMessages, isCompany } from './draft'
import { FieldGroup, PictureField, type PictureTexts, type StepProps } from './stepParts'
import { usePriceForBuyers } from './usePriceForBuyers'

/**
 * The wording for the shared picture field, which also serves the company's logo with other texts.
 */
const PRIZE_PICTURE: PictureTexts = {
  label: 'Imagen del Premio',
  hint: 'JPG, PNG o GIF. Máx. 5MB',
  empty: 'Seleccionar imagen del premio',
  filled: '✅ Imagen cargada',
  chosen: 'Imagen cargada exitosamente',
  captured: 'Imagen capturada exitosamente',
}

export function ModeStep({ form, cost }: StepProps) {
  // The mode in the draft decides which half is drawn. Switching sets only the mode, so the click
  // itself doesn't clear the other half's entries.
  const draft = form.values
  return (
    <>
      {isCompany(draft) && (
        <Notice title="Modo Empresa Activo">
          Las rifas empresariales siempre usan modo Premio
        </Notice>
      )}
      <SegmentedChoice
        label="Modo de Rifa"
        isLabelHidden
        options={[
          { value: 'fires', label: RAFFLE_MODE_NAMES.fires, disabled: isCompany(draft) },
          { value: 'prize', label: RAFFLE_MODE_NAMES.prize },
        ]}
        value={draft.mode}
        onChange={(mode) => form.set({ mode })}
      />
      {draft.mode === 'prize' ? (
        <Prize form={form} cost={cost} />
      ) : (
        <MoneyField
          label="Precio por Número *"
          sign="🔥"
          {...form.field('entryPrice')}
          error={fieldMessages(draft).entryPrice}
        />
      )}
    </>
  )
}

/**
 * A promotion hides the switch for fires and the account, since participants pay nothing. Hiding
 * them clears nothing here.
 */
function Prize({ form, cost }: StepProps) {
  const { prizeValue, isPromotion, allowFiresPayment } = form.values
  // Falsy when there is no usable value, which switches the hint to its instructions and, with
  // fires allowed, brings up the notice that a value is needed. A value of 2,500 fires divided by
  // the fixed rate of 100 is shown as 25 USD.
  const value = positive(prizeValue)
  // Comes from the same hook as in the summary of the last step, so both show one price for the
  // same draft.
  const price = usePriceForBuyers(form.values)
  return (
    <>
      <TextArea
        label="Descripción del Premio *"
        placeholder="Describe detalladamente el premio..."
        {...form.field('prizeDescription')}
      />
      <MoneyField
        label="Valor Estimado del Premio en Fuegos🔥"
        placeholder="0.00"
        hint={
          value
            ? `X = ${formatAmount(value / RAFFLE_FIRES_PER_USD)} USD (referencia 1 USD = ${RAFFLE_FIRES_PER_USD}🔥)`
            : 'Ingresa el valor estimado expresado en fuegos. Mostramos una equivalencia aproximada en USD.'
        }
        {...form.field('prizeValue')}
      />
      <p className="-mt-2 text-note text-soft">
        Precio por número: <b className="text-ink">{price}</b>
      </p>
      <NumberField
        label="Cantidad de ganadores"
        hint="Define cuántas personas ganarán esta rifa (1° lugar, 2° lugar, etc.)."
        min={1}
        {...form.field('winnersCount')}
      />
      <PictureField texts={PRIZE_PICTURE} {...form.field('prizeImage')} />
      <Switch
        label="Promoción (gratis)"
        hint="Los participantes no pagan dinero. El anfitrión solo aprueba quién entra en la promoción."
        {...form.toggle('isPromotion')}
      />
      {!isPromotion && (
        <>
          <Switch
            label="Permitir Pago con Fuegos"
            hint="Los compradores podrán pagar con sus fuegos sin aprobación"
            {...form.toggle('allowFiresPayment')}
          />
          {allowFiresPayment && <WithdrawalGoalsNotice />}
          {allowFiresPayment && !value && (
            <Notice>
              Para cobrar en fuegos, indica el valor del premio: de él sale el precio.
            </Notice>
          )}
          <Account form={form} />
        </>
      )}
      <Notice tone="warning" title="Costo de creación:">
        {formatShortAmount(cost)} fuegos (se deducen al crear)
      </Notice>
    </>
  )
}

/**
 * The details that participants need for a transfer, drawn only when the raffle isn't a promotion.
 */
function Account({ form }: Pick<StepProps, 'form'>) {
  const { account } = form.values
  // Passes a full copy of the account with the typed entries over it, so one field's change keeps
  // the others. Two calls in a row would both start from the account of this render, and the
  // second would undo the first. That is why the bank's code and name are set in a single call,
  // which also keeps them in step.
  const change = (typed: Partial<RaffleBankingInfo>) =>
    form.set({ account: { ...account, ...typed } })
  // Gives a field its value and handler by name. The type parameter binds the two, so an account
  // type can't be handed to, say, the phone.
  const field = <Name extends keyof RaffleBankingInfo>(name: Name) => ({
    value: account[name],
    // The computed key makes a one-entry change: for 'phone' it is an object holding just phone,
    // which change then merges.
    onChange: (value: RaffleBankingInfo[Name]) => change({ [name]: value }),
  })
  // The bank is the one field written out by hand, because a choice there fills two entries, the
  // code and the full name looked up from it.
  return (
    <FieldGroup
      title="Datos Bancarios para Recibir Pagos"
      note="Los participantes verán esta información para transferir el pago"
    >
      <TextField
        label="Nombre del Titular *"
        placeholder="Nombre completo del titular"
        className="max-sm:col-span-full"
        {...field('accountHolder')}
      />
      <SelectField
        label="Banco *"
        placeholder="Seleccionar banco..."
        className="max-sm:col-span-full"
        options={BANK_OPTIONS}
        value={account.bankCode}
        onChange={(bankCode) => change({ bankCode, bankName: fullBankName(bankCode) })}
      />
      <TextField label="Número de Cédula *" placeholder="V-12345678" {...field('idNumber')} />
      <SelectField
        label="Tipo de Cuenta *"
        options={ACCOUNT_TYPE_OPTIONS}
        {...field('accountType')}
      />
      <TextField
        label="Número de Cuenta *"
        placeholder="0000-0000-00-0000000000"
        inputMode="numeric"
        className="max-sm:col-span-full"
        {...field('accountNumber')}
      />
      <TextField
        label="Teléfono de Contacto *"
        type="tel"
        placeholder="0414-1234567"
        className="max-sm:col-span-full"
        {...field('phone')}
      />
    </FieldGroup>
  )
}
