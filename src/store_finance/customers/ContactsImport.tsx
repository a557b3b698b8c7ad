import { Upload } from 'lucide-react'
import { useState } from 'react'
import { readText } from '@/core/files/readText'
import { countOf, formatCount } from '@/core/format'
import { showFailure } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import {
  type CustomerImportContact,
  type CustomerTier,
  OLD_CUSTOMERS_TIER,
  readsOfTiers,
} from '@/store/people/customers'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { FileButton } from '@/ui/fields/FileButton'
import { SelectField } from '@/ui/fields/SelectField'
import { Figure } from '@/ui/FigureCard'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { ProgressBar } from '@/ui/ProgressBar'
import { Spinner } from '@/ui/Spinner'
import { type AddressBook, parseContactsCsv } from './contactsCsv'
import {
  type CustomerImportProgress,
  importContactsInBatches,
  sendContacts,
} from './importContacts'
import { tierOptions } from './listControls'

interface CustomerImportPreview extends AddressBook {
  fileName: string
}

/** The button that reads an address book, with the dialogs that lead through its import. */
export function ContactsImport({ storeId, tiers }: { storeId: WireId; tiers?: CustomerTier[] }) {
  const dialogs = useDialogPile<{ preview: CustomerImportPreview; progress: void }>()
  const [progress, setProgress] = useState<CustomerImportProgress | null>(null)

  const read = (file: File) =>
    void readText(file)
      .then((text) => dialogs.open('preview', { fileName: file.name, ...parseContactsCsv(text) }))
      .catch((error: unknown) => showFailure(error, 'Error al leer el archivo'))

  const run = async (contacts: CustomerImportContact[], tierId?: WireId) => {
    dialogs.replace('preview', 'progress')
    const { imported, existing, errors } = await importContactsInBatches(
      contacts,
      // The summary tells of refusals; else each batch would, twice.
      (batch) => sendContacts(storeId, batch, { tierId, __suppress403Toast: true }),
      setProgress,
    )
    toast.success(
      `Importación completa: ${imported} nuevos, ${existing} existentes${errors > 0 ? `, ${errors} errores` : ''}`,
    )
    readAgain(readsOfTiers(storeId))
  }

  return (
    <>
      <FileButton
        accept=".csv"
        icon={<Upload />}
        isBusy={progress?.status === 'processing'}
        onPick={read}
      >
        Importar
      </FileButton>
      <PiledDialog of={dialogs} name="preview">
        {(control, preview) => (
          <PreviewDialog
            {...control}
            {...{ preview, tiers }}
            onImport={(tierId) => void run(preview.contacts, tierId)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="progress">
        {(control) => progress && <ProgressDialog {...control} progress={progress} />}
      </PiledDialog>
    </>
  )
}

function PreviewDialog({
  preview,
  tiers = [],
  onImport,
  ...control
}: DialogControl & {
  preview: CustomerImportPreview
  tiers?: CustomerTier[]
  onImport: (tierId?: WireId) => void
}) {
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
          {/* A second tap on the closing dialog would start a second run. */}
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

function ProgressDialog({
  isOpen,
  onClose,
  progress,
}: DialogControl & { progress: CustomerImportProgress }) {
  const { status, total, current, message, imported, existing, errors } = progress
  const isDone = status === 'completed'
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
