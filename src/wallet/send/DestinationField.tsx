/*
 * Renders the address field of a transfer, with a paste button and a hint about the wallet's
 * owner. The parent holds the value; typed and pasted text both pass through `change` on the way
 * to it. The button reads the clipboard itself and, if it gets no text, tries the browser's paste
 * command and then asks the user to paste by hand.
 */
import { Store } from 'lucide-react'
import { type ClipboardEvent, useRef } from 'react'
import { readClipboard } from '@/core/links/clipboard'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { isWalletAddress } from '../paymentLink'
import type { WalletLookup } from '../records'
import { WALLET_ADDRESS_LENGTH } from './transfer'

/** The address that the money goes to. It is mostly pasted, so pasting replaces the old text. */
export function DestinationField({
  value,
  onChange,
  error,
  lookup,
}: {
  value: string
  onChange: (destination: string) => void
  error: string | null
  lookup: WalletLookup | undefined
}) {
  const input = useRef<HTMLInputElement>(null)

  // Trimming comes before cutting to 36 characters; the other way round, leading spaces would cost
  // the address its last characters.
  const change = (text: string) => onChange(text.trim().slice(0, WALLET_ADDRESS_LENGTH))
  const paste = (text: string) => {
    // A blank clipboard leaves the present address as it is.
    if (!text.trim()) return
    // The clipboard may hold a whole message: "Mi billetera es …".
    change(text.split(/\s+/).find(isWalletAddress) ?? text)
    toast('Dirección pegada', { duration: 1500 })
  }
  const pasteFromEvent = (event: ClipboardEvent) => {
    // Otherwise the browser would also insert the text at the cursor, on top of the value set
    // here.
    event.preventDefault()
    paste(event.clipboardData.getData('text'))
  }
  const pasteFromClipboard = async () => {
    const text = await readClipboard()
    if (text) return paste(text)
    // The paste command acts on the current selection, so the field is selected first.
    input.current?.select()
    try {
      // If this works, it causes the field's own paste event.
      if (document.execCommand('paste')) return
      // Reached when the command returns false; if it throws, the other message is shown.
      toast('Mantén presionado y selecciona "Pegar"', { icon: '👆', duration: 2500 })
    } catch {
      toast('Toca el campo y pega manualmente', { icon: '✍️', duration: 2500 })
    }
  }

  return (
    <TextField
      ref={input}
      name="to_wallet_id"
      label="Dirección de Billetera Destino"
      placeholder="Pega la dirección aquí"
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
      value={value}
      onChange={change}
      onPaste={pasteFromEvent}
      error={error}
      hint={
        lookup?.is_store_wallet ? (
          <span className="flex items-center gap-2 text-good">
            <Store className="size-4 shrink-0" />
            Billetera de tienda: {lookup.store_name || 'Tienda'} (comisión 0%)
          </span>
        ) : (
          lookup?.owner_name && `Billetera de ${lookup.owner_name}`
        )
      }
      end={
        <Button look="plain" onClick={pasteFromClipboard}>
          Pegar
        </Button>
      }
    />
  )
}
