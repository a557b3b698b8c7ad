/*
 * Draws the form for a new offer from the form and action that its caller passes in. Typed texts,
 * the chosen store and the pictures all go into that one form state, the pictures as data URLs.
 * The button and the outcome stand below the form element and are tied to it by the same form and
 * create objects. The stores are the only thing read here, for the store list.
 */
import { useQuery } from '@tanstack/react-query'
import { BYTES_PER_MB, readAsDataUrl } from '@/core/files/imageFiles'
import { atName, withAside } from '@/core/format'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Button } from '@/ui/Button'
import { FilePicker } from '@/ui/fields/FilePicker'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { TitledCard } from '@/ui/TitledCard'
import { consoleLists } from '../queries'
import { ActionButton } from '../shared/ActionButton'
import { StoreSelect } from '../shared/StoreSelect'
import { DESTINATIONS } from './offerValues'
import { StateDot } from './StateDot'
import type { useOfferForm } from './useOfferForm'

/**
 * One picture field of the offer. It keeps no state of its own: the value is the data URL in the
 * form, and an empty value means that no picture is chosen, which also decides whether the hint
 * shows the size limit.
 */
function OfferPicture({
  label,
  hint = '',
  value,
  onChange,
}: {
  label: string
  hint?: string
  value: string
  onChange: (dataUrl: string) => void
}) {
  // Checks the size before reading, then puts the picture into the form as text. When reading
  // fails, onChange isn't reached, so an earlier picture stays in the form.
  const take = async (file: File) => {
    // The comparison is strict, so a file of exactly 2 MB still passes. The void turns the early
    // return into undefined, whatever the toast returns.
    if (file.size > 2 * BYTES_PER_MB) return void toast.error('Imagen muy pesada (máx 2MB)')
    try {
      onChange(await readAsDataUrl(file))
      toast.success('Imagen cargada')
    } catch {
      toast.error('Error al procesar la imagen')
    }
  }
  // Just the first picked file is used. The promise of take can be dropped, as a failed read is
  // caught inside it.
  return (
    <FilePicker
      accept="image/*"
      label={label}
      hint={value ? 'Imagen lista' : `Hasta 2 MB${hint}`}
      onPick={([file]) => void take(file!)}
    />
  )
}

/**
 * The props are exactly what useOfferForm returns, so a change to that hook's result reaches this
 * component through the type.
 */
export function OfferForm({ form, create }: ReturnType<typeof useOfferForm>) {
  // Until the stores arrive the select gets an empty list; a failed read shows its own message
  // below it, and the rest of the form stays usable.
  const stores = useQuery(consoleLists.stores)
  // The destination decides whether the store select is enabled. A store chosen earlier stays in
  // the form when the destination changes, but targetOf then ignores it: with "lobby" chosen the
  // path is "/lobby", whatever the slug.
  const { destination, is_active } = form.values
  return (
    <TitledCard title="Crear oferta">
      <Form
        form={form}
        isClosed={create.isClosed}
        label="Crear oferta"
        className="grid grid-cols-1 gap-4 @xl:grid-cols-6"
      >
        <TextField label="Título" className="@xl:col-span-3" {...form.field('title')} />
        <TextField
          label="product_id (UUID)"
          placeholder="xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx"
          hint="Abre el producto en su tienda: la dirección termina con él"
          spellCheck={false}
          autoCapitalize="none"
          style={{ fontFamily: 'monospace' }}
          className="@xl:col-span-3"
          {...form.field('product_id')}
        />
        <SelectField
          label="Destino (ruta interna)"
          options={DESTINATIONS}
          className="@xl:col-span-3"
          {...form.field('destination')}
        />
        <StoreSelect
          label="Tienda (solo si destino = Tienda)"
          placeholder="Selecciona tienda"
          disabled={destination !== 'store'}
          stores={stores.data ?? []}
          optionOf={({ name, slug }) => ({ value: slug, label: withAside(name, atName(slug)) })}
          className="@xl:col-span-3"
          {...form.field('store_slug')}
        />
        {hasFailed(stores) && (
          <div className="@xl:col-span-6">
            <ReadFailure read={stores} failure="No se pudieron cargar las tiendas." />
          </div>
        )}
        <TextArea label="Descripción" rows={3} className="@xl:col-span-6" {...form.field('body')} />
        <TextField
          label="Cantidad"
          hint="Lo que lleva cada cliente, al precio de la tienda"
          type="number"
          inputMode="numeric"
          min={1}
          step={1}
          className="@xl:col-span-2"
          {...form.field('quantity')}
        />
        <TextField
          label="Prioridad"
          type="number"
          step={1}
          className="@xl:col-span-2"
          {...form.field('priority')}
        />
        <div className="grid content-start gap-1.5 @xl:col-span-2">
          <span className="text-note font-medium text-soft">Estado</span>
          <Button
            look="quiet"
            icon={<StateDot isActive={is_active} />}
            onClick={() => form.set({ is_active: !is_active })}
          >
            {is_active ? 'Activa' : 'Inactiva'}
            <span className="sr-only">: cambiar a {is_active ? 'inactiva' : 'activa'}</span>
          </Button>
        </div>
        <div className="grid gap-4 @xl:col-span-6 @xl:grid-cols-2">
          <OfferPicture
            label="Imagen popup (vertical 1080×1920)"
            {...form.field('hero_image_url')}
          />
          <OfferPicture
            label="Imagen lobby (carrusel)"
            hint=". Sin ella, la oferta no sale en el lobby"
            {...form.field('lobby_image_url')}
          />
        </div>
      </Form>
      <div className="grid gap-3">
        <OpenOutcome of={create}>{({ input }) => `La oferta «${input.title}»`}</OpenOutcome>
        <ActionButton
          of={create}
          form={form}
          whom={null}
          busy="Creando…"
          className="@xl:justify-self-end"
        >
          Crear oferta
        </ActionButton>
      </div>
    </TitledCard>
  )
}
