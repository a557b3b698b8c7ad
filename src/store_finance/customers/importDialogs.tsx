/*
 * Two dialogs frame a customer import: one asks for consent before anything is sent, the other
 * shows how the sending goes. The first gets a preview that is already parsed, shows its counts
 * and hands the chosen tier's id to `onImport`, or undefined if no tier was picked. The second
 * holds no state of its own and derives its title, percentage and closability from the `progress`
 * it is given.
 */
import { useState } from 'react'
import { countOf, formatCount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { type CustomerTier, OLD_CUSTOMERS_TIER } from '@/store/people/customers'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { Figure } from '@/ui/FigureCard'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { ProgressBar } from '@/ui/ProgressBar'
import { Spinner } from '@/ui/Spinner'
import type { CustomerImportPreview } from './ContactsImport'
import type { CustomerImportProgress } from './importContacts'
import { tierOptions } from './listControls'

export function PreviewDialog({
  preview,
  tiers = [],
  onImport,
  ...control
}: DialogControl & {
  /**
   * Contacts counted in `leftOut` are not part of `preview.contacts`, so the warning and the
   * detected total cover different rows.
   */
  preview: CustomerImportPreview
  tiers?: CustomerTier[]
  onImport: (tierId?: WireId) => void
}) {
  // Keeps the option's value, which `tierOptions` makes a text, while tier ids are a `WireId`;
  // hence the lookup with `sameId` on import. The default tier is filtered out of the options
  // because the placeholder already names it, so leaving the field alone is how one picks it:
  // `onImport` then gets undefined.
  const [chosen, setChosen] = useState('')
  return (
    <Dialog {...control} title="Previsualizar importación">
      <div className="grid grid-cols-1 gap-4">
        <Figures
          figures={[
            {
              label: 'Archivo:',
              value: <span className="block max-w-52 wrap-anywhere">{preview.fileName}</span>,
            },
            {
              label: 'Contactos detectados:',
              value: formatCount(preview.contacts.length),
              isTotal: true,
            },
          ]}
        />
        {preview.leftOut > 0 && (
          <Notice tone="warning" title={`${countOf(preview.leftOut, 'contacto')} sin importar`}>
            Hace falta un celular, un teléfono con código de país (+58…) o un correo.
          </Notice>
        )}
        <SelectField
          label="Tipo de cliente para importar"
          placeholder={`${OLD_CUSTOMERS_TIER} (predeterminado)`}
          options={tierOptions(tiers.filter(({ name }) => name !== OLD_CUSTOMERS_TIER))}
          value={chosen}
          onChange={setChosen}
        />
        <DialogActions>
          <Button look="quiet" onClick={control.onClose}>
            Cancelar
          </Button>
          {/* A second tap while the dialog closes would start a second import. */}
          <Button
            disabled={!control.isOpen}
            className="whitespace-nowrap"
            onClick={() => onImport(tiers.find(({ id }) => sameId(id, chosen))?.id)}
          >
            Importar contactos
          </Button>
        </DialogActions>
      </div>
    </Dialog>
  )
}

/**
 * Just 'completed' counts as done. Under any other status the running title and the spinner stay,
 * and `Dialog` gets no `onClose`.
 */
export function ProgressDialog({
  isOpen,
  onClose,
  progress,
}: DialogControl & { progress: CustomerImportProgress }) {
  const { status, total, current, message, imported, existing, errors } = progress
  const isDone = status === 'completed'
  // A whole percentage for both the text and the bar: 45 of 120 is 37.5, shown as 38. Rounding
  // means 100% can appear slightly before the end, as with 399 of 400, so `isDone` relies on the
  // status instead.
  const percent = Math.round((current / total) * 100)
  return (
    <Dialog
      isOpen={isOpen}
      title={isDone ? 'Importación completada' : 'Importando contactos...'}
      onClose={isDone ? onClose : undefined}
    >
      <div className="flex justify-between gap-3">
        <span className="text-soft">{message}</span>
        <b>{percent}%</b>
      </div>
      <ProgressBar label="Avance de la importación" percent={percent} />
      <div className="grid grid-cols-3 gap-3 pt-3">
        <Figure label="Nuevos" value={formatCount(imported)} colour="text-good" />
        <Figure label="Existentes" value={formatCount(existing)} />
        <Figure
          label="Errores"
          value={formatCount(errors)}
          colour={errors > 0 ? 'text-bad' : undefined}
        />
      </div>
      {!isDone && (
        <p className="flex items-center gap-2 pt-4 text-note text-soft">
          <Spinner className="size-4" />
          Procesando lote... no cierre esta ventana
        </p>
      )}
    </Dialog>
  )
}
