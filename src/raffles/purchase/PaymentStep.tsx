/*
 * Draws the payment step of a prize request: the bill, then either a note that a promotion is free
 * or the ways to pay. What the buyer enters goes into the form that the dialog owns, and nothing
 * is sent from here. The chosen method steers the rest: it sets the prices in the bill, hides the
 * notice about the host's approval for "fires", and brings up the shortage of balance. The numbers
 * still open come from the purchase, so the totals follow when some are lost.
 */
import { Upload } from 'lucide-react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import { formatAmount, formatFires, formatShortAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import type { FormOf } from '@/core/writes/useForm'
import { Notice } from '@/ui/Badge'
import { FileButton } from '@/ui/fields/FileButton'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { RAFFLE_FIRES_PER_USD } from '../constants'
import type { Raffle, RafflePaymentMethod } from '../records'
import { wholeAccount } from './bankAccount'
import { chosenNumbers, Shortage } from './billParts'
import { HostAccount } from './HostAccount'
import { moneyPrice, walletPrice } from './prices'
import type { BuyerEntries } from './purchaseForm'
import { useBsPerUsd } from './useBsPerUsd'
import type { Purchase } from './usePurchase'

interface StepProps {
  raffle: Raffle
  purchase: Purchase
  form: FormOf<BuyerEntries>
}

/**
 * A promotion leaves out the account, the methods, the reference and the proof, but keeps the
 * bill. A paid raffle without bank details still offers its methods, only without an account to
 * pay to.
 */
export function PaymentStep(step: StepProps) {
  const { raffle, form } = step
  // A raffle may have no prizeMeta: both values are then undefined and it is treated as a paid
  // one.
  const { isPromotion, bankingInfo } = raffle.prizeMeta ?? {}
  return (
    <>
      <h3 className="text-section">
        {isPromotion ? 'Confirmar participación (Promoción gratuita)' : 'Información de Pago'}
      </h3>
      <Bill {...step} />
      {isPromotion ? (
        <Notice tone="good" title="Promoción gratuita">
          No necesitas realizar ningún pago. El organizador revisará tu solicitud y aprobará tu
          participación en la promoción.
        </Notice>
      ) : (
        <>
          {bankingInfo && <HostAccount code={raffle.code} account={wholeAccount(bankingInfo)} />}
          <Methods {...step} />
          <TextField
            label="Número de Referencia *"
            placeholder="Ej: 1234567890"
            hint="Requerido solo para Pago Móvil o Transferencia. No es necesario para Efectivo o Fuegos."
            {...form.field('reference')}
          />
          <Proof file={form.values.proof} onPick={(proof) => form.set({ proof })} />
          {form.values.method !== 'fires' && (
            <Notice title="Importante:">
              Tu compra será revisada por el organizador. Recibirás una notificación cuando sea
              aprobada.
            </Notice>
          )}
        </>
      )}
    </>
  )
}

/** What these numbers cost in each way of paying. */
function usePriceBy(raffle: Raffle) {
  const bsPerUsd = useBsPerUsd()
  // Before a method is chosen it is null, and the price is given in money, as for cash, mobile and
  // bank. Only "fires" uses the wallet price.
  return (method: RafflePaymentMethod | null, count: number) =>
    method === 'fires' ? walletPrice(raffle, count) : moneyPrice(raffle, count, bsPerUsd)
}

/**
 * Prices one number and all the open ones by the same method, so both rows change together when
 * another is picked. With three open numbers, the total is the price for a count of 3.
 */
function Bill({ raffle, purchase: { open }, form: { values } }: StepProps) {
  const priceBy = usePriceBy(raffle)
  // A missing or zero value hides both the prize's row and the conversion below. There, Boolean
  // keeps React from printing a bare 0.
  const worth = raffle.prizeMeta?.prizeValue
  return (
    <div className="grid grid-cols-1 gap-1.5">
      <Figures
        figures={[
          chosenNumbers(open),
          ...(worth
            ? [{ label: 'Monto estimado del premio:', value: `${formatShortAmount(worth)} 🔥` }]
            : []),
          { label: 'Precio por número:', value: priceBy(values.method, 1) },
          { label: 'Total a pagar:', value: priceBy(values.method, open.length), isTotal: true },
        ]}
      />
      {Boolean(worth) && (
        <p className="text-note text-faint">
          Referencia: 1 USD = {RAFFLE_FIRES_PER_USD}🔥. Valor aproximado:{' '}
          {formatAmount(Number(worth) / RAFFLE_FIRES_PER_USD)} USD.
        </p>
      )}
    </div>
  )
}

/**
 * Each method shows its own total, so the buyer can compare them before choosing. The fieldset
 * locks all the radio buttons while the form is sending, and the form's id in their name keeps
 * them in one group of their own. The shortage appears only once "fires" is chosen, as the other
 * methods don't draw on this balance.
 */
function Methods({ raffle, purchase, form }: StepProps) {
  const priceBy = usePriceBy(raffle)
  const { fires } = useBalance()
  const balanceName = useBalanceName('Tu saldo')
  const { open, missing } = purchase
  // Stays falsy without bank details: wholeAccount would turn nothing into an account of empty
  // texts, and the list would show blank lines.
  const account = raffle.prizeMeta?.bankingInfo && wholeAccount(raffle.prizeMeta.bankingInfo)
  const toAccount = account
    ? [
        `Banco: ${account.bankName}`,
        `Cuenta: ${account.accountNumber}`,
        `Titular: ${account.accountHolder}`,
      ]
    : []
  // The lines serve as React keys, so they must differ within a method. The bank's lines do,
  // thanks to their labels, even when their values are empty. "fires" is filtered out below unless
  // the raffle allows it.
  const methods: [RafflePaymentMethod, label: string, lines: string[]][] = [
    ['cash', 'Efectivo', []],
    ['mobile', 'Pago Móvil', toAccount],
    ['bank', 'Transferencia Bancaria', toAccount],
    [
      'fires',
      'Fuegos',
      [
        `${balanceName}: ${formatFires(fires)}`,
        'Pagarás con fuegos. Se transferirá directamente al organizador.',
      ],
    ],
  ]
  return (
    <fieldset className="grid min-w-0 gap-2" disabled={form.isSending}>
      <legend className="mb-1.5 text-note font-medium text-soft">Método de Pago *</legend>
      {methods
        .filter(([method]) => method !== 'fires' || raffle.allowFiresPayment)
        .map(([method, label, lines]) => (
          <label
            key={method}
            className="grid grid-cols-[auto_1fr_auto] items-center gap-x-3 rounded-field border border-line bg-raised p-3 font-semibold has-checked:border-accent has-checked:bg-accent/10"
          >
            <input
              type="radio"
              name={`${form.id}-method`}
              className="size-4 accent-accent"
              checked={form.values.method === method}
              onChange={() => form.set({ method })}
            />
            {label}
            <span className="text-note">{priceBy(method, open.length)}</span>
            {lines.map((line) => (
              <span key={line} className="col-span-2 col-start-2 text-note font-normal text-soft">
                {line}
              </span>
            ))}
          </label>
        ))}
      {form.values.method === 'fires' && missing > 0 && (
        <Shortage raffle={raffle} missing={missing} />
      )}
    </fieldset>
  )
}

/**
 * A picked file and a photo from the camera go through the same onPick, so the later one replaces
 * the earlier. The parent holds the file; this part only shows its name and preview.
 */
const Proof = ({ file, onPick }: { file: File | null; onPick: (file: File) => void }) => (
  <fieldset className="flex min-w-0 items-center gap-2">
    <legend className="mb-1.5 text-note font-medium text-soft">Comprobante (opcional)</legend>
    <FileButton
      accept="image/*"
      size="normal"
      icon={<Upload />}
      className="min-w-0 flex-1"
      onPick={onPick}
    >
      <span className="truncate">{file?.name ?? 'Subir imagen'}</span>
    </FileButton>
    <CameraCaptureButton size="md" onPhotoTaken={onPick} />
    {file && <Picture of={file} />}
  </fieldset>
)

/** A photo's preview: the file names of two screenshots don't tell them apart. */
const Picture = ({ of: file }: { of: File }) => (
  <img
    alt="Comprobante elegido"
    className="size-12 rounded-field object-cover"
    ref={(image) => {
      // An object URL keeps the file in memory until it is revoked, so each one made here is
      // paired with the cleanup below.
      const address = URL.createObjectURL(file)
      image!.src = address
      // React runs this when the image goes away or its ref is replaced. As a cleanup is returned,
      // React doesn't call the ref with null, which is why the image can be taken as present
      // above.
      return () => URL.revokeObjectURL(address)
    }}
  />
)
