/*
 * Draws the form that creates an offer for one store, with the outcome of the write below it. What
 * the user types stays as strings in the kept form, pictures included. On each render those
 * strings are turned into one offer object, and that same object feeds the price line, the doubt
 * about a free price, the question before sending and the request itself. What is shown and what
 * is sent therefore can't differ. A successful creation resets the form.
 */
import { readPhoto } from '@/core/files/photos'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useKeptForm } from '@/core/writes/useKeptForm'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { FilePicker } from '@/ui/fields/FilePicker'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { hasFailed, type Read, ReadFailure } from '@/ui/lists/Loaded'
import { sortRows } from '@/ui/lists/tableColumns'
import { toast } from '@/ui/overlays/toast'
import { useCreateOffer } from './queries'
import { EMPTY_OFFER, newOfferOf, offeredFor, questionBefore } from './values'

/**
 * One text serves both fields, as the check puts it on the title or on the product but not on both
 * at once.
 */
const MISSING = 'Título y producto son obligatorios'

const PICTURES = {
  popup: { title: 'Imagen popup (vertical 1080×1920)', alt: 'Popup', fit: 'object-contain' },
  lobby: { title: 'Imagen Lobby (caja)', alt: 'Lobby', fit: 'object-cover' },
}

/**
 * Holds no state of its own: the picture is a string in the form's values, and the same string is
 * the source of the preview. An empty string means no picture, so the label then reads "Subir" and
 * there is no preview.
 */
function OfferPicture({
  kind,
  value,
  onChange,
}: {
  kind: keyof typeof PICTURES
  value: string
  onChange: (dataUrl: string) => void
}) {
  const { title, alt, fit } = PICTURES[kind]
  // Reads the picked file with its longer side limited to 1920, then hands over the result. On an
  // error it stops before `onChange`, so a picture chosen earlier stays in the form.
  const take = async (file: File) => {
    const { base64, error } = await readPhoto(file, { maxSide: 1920 })
    if (error) return void toast.error(error)
    onChange(base64)
    toast.success(`Imagen ${kind} cargada`)
  }
  return (
    <FilePicker
      accept="image/*"
      label={`${value ? 'Cambiar' : 'Subir'} ${kind}`}
      hint={title}
      preview={
        value ? (
          <img src={value} alt={alt} className={cx('h-28 w-full rounded-field', fit)} />
        ) : undefined
      }
      onPick={([file]) => void take(file!)}
    />
  )
}

/**
 * The products come as a read rather than a plain list, so that a failed one replaces the product
 * field with its error while the other fields stay usable.
 */
export function OgtOfferForm({
  storeId,
  products,
}: {
  storeId: WireId
  products: Read<Product[]>
}) {
  // The store's id is part of the key, so that a draft kept for one store doesn't turn up in the
  // form of another.
  const form = useKeptForm({
    keptAs: `offer:${storeId}`,
    initial: EMPTY_OFFER,
    // A title of spaces counts as missing, as `newOfferOf` would trim it to nothing. The product
    // is looked at only once there is a title: with both empty, just the title is marked, and a
    // chosen product gives `false` in place of a message.
    check: ({ title, product_id }) =>
      title.trim() ? { product_id: !product_id && MISSING } : { title: MISSING },
    // Uses `offer` and `create`, which are declared further down. That works because it runs on
    // submit, after the render has set them; calling it during the render would throw.
    send: async (): Promise<boolean> => {
      const question = questionBefore(offer)
      // Without a question the offer goes out directly. If the user declines, this gives `false`
      // and nothing is sent, so the typed values aren't reset.
      return (!question || window.confirm(question)) && create.run(offer)
    },
  })
  // Made again on each render, with the typed numbers already settled: a quantity of "2.9" is 2
  // here, and an empty one is 1.
  const offer = newOfferOf(form.values)
  const create = useCreateOffer(storeId, form.reset)
  // The form holds the id as text, since the options are made with `String(id)`, so it is compared
  // with `sameId` and not with `===`. While nothing is chosen or the products aren't there, this
  // is undefined and the price line leaves out its first sentence.
  const product = products.data?.find(({ id }) => sameId(id, form.values.product_id))
  return (
    <div className="grid grid-cols-1 content-start gap-3">
      <Form
        form={form}
        label="Crear nueva oferta"
        isClosed={create.isClosed}
        className="grid grid-cols-1 gap-3"
      >
        <h4 className="font-bold">Crear nueva oferta</h4>
        <TextField isLabelHidden label="Título" placeholder="Título" {...form.field('title')} />
        <TextArea
          isLabelHidden
          label="Descripción (opcional)"
          placeholder="Descripción (opcional)"
          rows={2}
          {...form.field('body')}
        />
        <div className="grid grid-cols-2 gap-3">
          <OfferPicture kind="popup" {...form.field('hero_image_url')} />
          <OfferPicture kind="lobby" {...form.field('lobby_image_url')} />
        </div>
        {!form.values.lobby_image_url && (
          <p className="text-note text-soft">
            Sin imagen Lobby, la oferta solo se ve con su link o QR.
          </p>
        )}
        {hasFailed(products) ? (
          <ReadFailure read={products} failure="No se pudieron cargar los productos." />
        ) : (
          <SelectField
            isLabelHidden
            label="Producto"
            placeholder="Selecciona producto"
            options={sortRows(products.data ?? [], ({ name }) => name).map(({ id, name }) => ({
              value: String(id),
              label: name,
            }))}
            {...form.field('product_id')}
          />
        )}
        <div className="grid grid-cols-3 gap-3 [&_input]:min-h-12 [&_input]:placeholder:text-note">
          <TextField
            label="Qty"
            placeholder="Qty"
            type="number"
            inputMode="numeric"
            min={1}
            step={1}
            {...form.field('quantity')}
          />
          <MoneyField
            isCompact
            label="% off"
            placeholder="% off"
            {...form.field('discount_percent')}
          />
          <MoneyField
            isCompact
            label="Precio USD c/u"
            placeholder="Precio USD"
            doubt={offer.price_override_usdt === 0 && 'Tus clientes se lo llevan gratis.'}
            {...form.field('price_override_usdt')}
          />
          <p className="col-span-2 col-start-2 -mt-1.5 text-note text-faint">
            {offeredFor(product, offer)} El % off se suma al descuento del nivel de cada cliente.
          </p>
        </div>
        <Button {...form.submitButton}>{form.isSending ? 'Creando…' : 'Crear oferta'}</Button>
      </Form>
      <OpenOutcome of={create}>{({ title }) => `La oferta «${title}».`}</OpenOutcome>
    </div>
  )
}
