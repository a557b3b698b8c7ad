/*
 * Collects what shows that money was sent or is at hand: a bank reference, typed or pasted, and a
 * photo of cash. Both parts keep nothing themselves, but read the payment's data and write back
 * through its change function. Reading a photo runs inside the payment's own wrapper, so that the
 * dialog's confirm button is busy meanwhile.
 */
import { ClipboardPaste, X } from 'lucide-react'
import type { RefObject } from 'react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import { readPhoto } from '@/core/files/photos'
import { readClipboard } from '@/core/links/clipboard'
import { COPIED_ACCOUNT, isOfAccount } from '@/store/money/copiedAccount'
import { FilePicker } from '@/ui/fields/FilePicker'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { Spinner } from '@/ui/Spinner'
import type { PaymentData } from './payment'
import type { Payment } from './usePayment'

/** The reference by which the store finds the transfer. */
export function TransferReference({
  data,
  account,
  change,
  field,
}: {
  data: PaymentData
  /** The account that the money goes to. */
  account: string | undefined
  /**
   * Takes just the fields that differ, as the calls below pass one at a time.
   */
  change: (change: Partial<PaymentData>) => void
  /**
   * Lets the dialog's footer put the focus here.
   */
  field: RefObject<HTMLInputElement | null>
}) {
  const paste = async () => {
    const text = await readClipboard()
    // Null stands for both a refused permission and an empty clipboard, so the message names both.
    if (text === null) {
      toast.error('Permiso denegado o portapapeles vacío')
      return
    }
    // Buyers copy the account number to make the transfer, so it may still be on the clipboard. It
    // is refused before the change, and what was typed stays.
    if (isOfAccount(text, account)) {
      toast.error(COPIED_ACCOUNT)
      return
    }
    change({ transferReference: text })
    toast.success('Referencia pegada')
  }
  return (
    <TextField
      ref={field}
      label="Referencia bancaria *obligatoria"
      autoComplete="off"
      required
      value={data.transferReference}
      onChange={(transferReference) => change({ transferReference })}
      end={<IconButton isPlain label="Pegar" icon={<ClipboardPaste />} onClick={paste} />}
    />
  )
}

/** A photo of the banknote, so that the courier brings the right change. */
export function CashProof({ payment }: { payment: Payment }) {
  const { change, isReadingProof: isReading } = payment
  const { cashProof } = payment.data
  // Used by the file picker and the camera alike. If reading fails, an earlier photo is kept.
  const take = (photo: File) =>
    payment.whileReadingProof(async () => {
      const { base64, error } = await readPhoto(photo, { maxSide: 1600 })
      // Drops a data URL's prefix: "data:image/jpeg;base64,AAAA" becomes "AAAA". Without a comma
      // indexOf gives -1, so the slice starts at 0 and keeps everything. The preview below puts
      // the prefix back.
      const bare = base64.slice(base64.indexOf(',') + 1)
      if (error) toast.error(error)
      else change({ cashProof: { name: photo.name, base64: bare } })
    })
  return (
    <div className="flex items-center gap-2">
      <div className="flex-1">
        <FilePicker
          label={cashProof?.name ?? 'Comprobante de efectivo (foto, opcional)'}
          accept="image/*"
          disabled={isReading}
          preview={
            isReading ? (
              <Spinner label="Preparando la foto" />
            ) : (
              cashProof && (
                <img
                  src={`data:image/jpeg;base64,${cashProof.base64}`}
                  alt=""
                  className="max-h-24 rounded-field"
                />
              )
            )
          }
          onPick={([photo]) => take(photo!)}
        />
      </div>
      {cashProof && (
        <IconButton label="Quitar foto" icon={<X />} onClick={() => change({ cashProof: null })} />
      )}
      <CameraCaptureButton size="sm" disabled={isReading} onPhotoTaken={take} />
    </div>
  )
}
