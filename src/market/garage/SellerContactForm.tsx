/*
 * Edits the contact details that neighbours see with a seller's posts. `useContactForm` holds the
 * values and the write, and its result is passed to `SellerContactForm`, which draws the fields
 * and puts a chosen or typed location back into the form. On sending, the changed fields are laid
 * over a newly read store and the whole record is put to the back end; the reads under `POSTS` are
 * then refreshed.
 */
import { http } from '@/core/net/http'
import { LocationSearchInput } from '@/core/places/LocationSearchInput'
import { Form } from '@/core/writes/Form'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { type FormOf, useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { TextField } from '@/ui/fields/TextField'
import type { GarageSaleDashboardData, GarageSaleStoreInfo } from '../garageRecords'
import { garageQueries, POSTS } from './queries'

const FROM_PROFILE = 'Este dato proviene de tu perfil global y no se puede modificar aquí.'

/**
 * Gives all four fields a value even if the seller has no store yet, so neither the form nor the
 * request has gaps. The dashboard's `name` becomes `contact_name`, which is what the request calls
 * it.
 */
const infoOf = (store: GarageSaleDashboardData['store']): GarageSaleStoreInfo => ({
  contact_name: store?.name ?? '',
  contact_phone: store?.contact_phone ?? '',
  contact_email: store?.contact_email ?? '',
  location: store?.location ?? '',
})

/** The form's state lives outside its fields, so that a look at another tab keeps what was typed. */
export function useContactForm(store: GarageSaleDashboardData['store']) {
  const save = useWrite({
    send: (changes: Partial<GarageSaleStoreInfo>) =>
      orSentAgain(async () => {
        // The back end replaces all fields, so the unchanged ones are read anew: another device may
        // have changed them.
        const today = await storedNow(garageQueries.dashboard())
        // `changes` must be spread last to win. If the name was changed on another device and only
        // the location here, the request holds that new name and this location.
        return http.put('/api/user-garage-sales/store-info', { ...infoOf(today.store), ...changes })
      }),
    refreshes: [POSTS],
    success: 'Datos actualizados con éxito',
    failure: 'Error al actualizar datos',
  })
  return useForm<GarageSaleStoreInfo>({
    initial: infoOf(store),
    // Only the changes go on. The other values may date from when the form was filled, so `save`
    // takes them from its own fresh read.
    send: (_, changes) => save.run(changes),
  })
}

export function SellerContactForm({ form }: { form: FormOf<GarageSaleStoreInfo> }) {
  // It has two shapes: typing stores plain text, while choosing a place stores an object with a
  // `name`. The search field needs text, so the object is reduced to its name below.
  const { location } = form.values
  return (
    <Card className="max-w-2xl sm:p-6">
      <h2 className="text-section">Mis Datos de Contacto</h2>
      <p className="mt-1 mb-5 text-soft">
        Estos datos serán visibles para los usuarios que quieran contactarte sobre tus productos.
      </p>
      <Form form={form}>
        <TextField
          label="Nombre de contacto o Tienda"
          placeholder="Ej. Carmen Rojas"
          {...form.field('contact_name')}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <TextField
            label="Número de Teléfono (WhatsApp)"
            hint={FROM_PROFILE}
            disabled
            {...form.field('contact_phone')}
          />
          <TextField
            label="Correo Electrónico"
            hint={FROM_PROFILE}
            disabled
            {...form.field('contact_email')}
          />
        </div>
        <LocationSearchInput
          label="Ubicación"
          defaultValue={typeof location === 'string' ? location : location?.name}
          onLocationSelect={(place) => form.set({ location: place })}
          onTextChange={(text) => form.set({ location: text })}
        />
        <div className="grid sm:justify-end">
          <Button {...form.submitButton}>
            {form.isSending ? 'Guardando...' : 'Guardar Cambios'}
          </Button>
        </div>
      </Form>
    </Card>
  )
}
