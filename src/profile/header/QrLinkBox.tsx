/*
 * Takes pasted text, looks for a payment link in it and opens the place that link points to. The
 * form's single field feeds `send`, which narrows the text in steps: the link inside the text, the
 * address it holds, then a destination. Empty text and text without a usable destination each end
 * in their own error toast.
 */
import { useNavigate } from 'react-router'
import { publicOrigin } from '@/core/links/links'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { destinationOf, linkInText, readLink } from '@/wallet/paymentLink'

/** Opens a payment link that was received as text. */
export function QrLinkBox() {
  const navigate = useNavigate()
  const form = useForm({
    initial: { link: '' },
    dropsWork: true,
    send: ({ link }) => {
      if (!link.trim()) return toast.error('Pega el link de pago QR primero')
      const address = readLink(linkInText(link))
      // The `address &&` keeps `destinationOf` from being called without an address, so both ways
      // to fail meet in the one check below.
      const destination = address && destinationOf(address)
      if (!destination) return toast.error('Link de pago QR inválido')
      // A `path` is opened by the router, which keeps the running app. A `url` is loaded by the
      // browser in place of the app.
      return 'path' in destination
        ? navigate(destination.path)
        : window.location.assign(destination.url)
    },
  })
  return (
    <Form form={form} className="grid gap-2 rounded-field border border-line p-3.5">
      <h2 className="font-semibold">Pagar con QR (Fuegos)</h2>
      <TextField
        label="Pega aquí el link de pago QR que recibiste para abrir la pantalla de pago."
        placeholder={`${publicOrigin()}/store/mi-tienda/qr/qrSessionId`}
        inputMode="url"
        {...form.field('link')}
      />
      <Button {...form.submitButton}>Abrir pago QR</Button>
    </Form>
  )
}
