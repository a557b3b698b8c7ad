/*
 * Collects the amount and the transaction hash of a USDT payment, and sums up the request once
 * both are filled in and show no error. The values live in the caller's form: typing and the
 * clipboard both go through change, and come back as props. The clipboard is read once per mount,
 * so the caller has to remount this for another network.
 */
import { useEffect, useEffectEvent } from 'react'
import { formatAmount, formatFires } from '@/core/format'
import { readClipboard } from '@/core/links/clipboard'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { toast } from '@/ui/overlays/toast'
import { NETWORKS } from './networks'
import type { PaymentProps } from './paymentProps'
import { detectTxHash, firesForUsdt, hashOfTyped } from './purchase'
import { wasSent } from './sentHashes'

/**
 * A hash of 64 characters becomes its first 8, an ellipsis and its last 8. A text of up to 20
 * characters stays whole.
 */
const shorten = (text: string) =>
  text.length > 20 ? `${text.slice(0, 8)}…${text.slice(-8)}` : text

/** The amount that was sent, and its transaction. A copied hash is filled in by itself. */
export function UsdtProof({
  form,
  fiat,
  errors,
  change,
  address,
}: PaymentProps & { address: string }) {
  const { name, hashSample, hashKind } = NETWORKS[form.network]
  const fires = formatFires(firesForUsdt(form.usdt_amount, fiat))
  const amountError = errors.errorOf('usdt_amount')
  const hashError = errors.errorOf('tx_hash')

  // An effect event sees the form of the latest render. A hash that was typed while the clipboard
  // was still being read is therefore found in form.tx_hash, and is not overwritten.
  const adopt = useEffectEvent((copied: string | null) => {
    const hash = detectTxHash(copied ?? '', form.network)
    if (!hash || form.tx_hash || wasSent(hash)) return
    change({ tx_hash: hash })
    toast.success('Hash detectado automáticamente desde el portapapeles')
  })
  useEffect(() => {
    // The read may finish after the network was switched. Without this flag, the old instance
    // could still put a hash in the form that was detected for the previous network.
    let isShown = true
    void readClipboard().then((copied) => isShown && adopt(copied))
    return () => {
      isShown = false
    }
  }, [])

  return (
    <>
      <MoneyField
        label="Monto a enviar en USDT"
        placeholder="Ej: 1.00"
        sign="USDT"
        value={form.usdt_amount}
        onChange={(usdt_amount) => {
          change({ usdt_amount })
          errors.hide('usdt_amount')
        }}
        error={amountError}
        hint={form.usdt_amount && `Recibirás aproximadamente ${fires}`}
      />
      <TextField
        label="Hash de Transacción"
        placeholder={hashSample}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        value={form.tx_hash}
        onChange={(hash) => {
          // A pasted link is cut down to the hash in it; other text is only trimmed.
          change({ tx_hash: hashOfTyped(hash, form.network) })
          errors.hide('tx_hash')
        }}
        error={hashError}
        hint={`Pega el hash de tu transacción ${hashKind}. Lo detectamos automáticamente si está en tu portapapeles.`}
      />
      {form.usdt_amount && form.tx_hash && !amountError && !hashError && (
        <section className="grid gap-3">
          <h3 className="text-section">Resumen de tu solicitud</h3>
          <Figures
            figures={[
              { label: '🔥 Fuegos a recibir:', value: fires, isTotal: true },
              { label: '💵 Envías:', value: `${formatAmount(form.usdt_amount)} USDT` },
              { label: '⛓️ Red:', value: name },
              { label: '🎯 A:', value: shorten(address) },
              { label: '#️⃣ Hash:', value: shorten(form.tx_hash) },
            ]}
          />
        </section>
      )}
    </>
  )
}
