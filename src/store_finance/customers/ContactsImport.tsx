/*
 * Takes a picked CSV file from its text to an import in the back end. The file is read and parsed,
 * and the result opens the preview, where the import starts with an optional tier. The preview
 * then gives way to the progress dialog, which draws the state that importContactsInBatches
 * reports through setProgress. That state outlives the run, and its status keeps the button busy
 * while batches are going out.
 */
import { Upload } from 'lucide-react'
import { useState } from 'react'
import { readText } from '@/core/files/readText'
import { showFailure } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { WireId } from '@/core/wire'
import {
  type CustomerImportContact,
  type CustomerTier,
  readsOfTiers,
} from '@/store/people/customers'
import { FileButton } from '@/ui/fields/FileButton'
import { toast } from '@/ui/overlays/toast'
import { type AddressBook, parseContactsCsv } from './contactsCsv'
import {
  type CustomerImportProgress,
  importContactsInBatches,
  sendContacts,
} from './importContacts'

export interface CustomerImportPreview extends AddressBook {
  fileName: string
}

/**
 * Both dialogs come from one module, which is loaded on demand and not together with the button.
 */
const PreviewDialog = lazyPart(() => import('./importDialogs').then((m) => m.PreviewDialog))
const ProgressDialog = lazyPart(() => import('./importDialogs').then((m) => m.ProgressDialog))

/** The button that reads an address book, and the dialogs of its import. */
export function ContactsImport({ storeId, tiers }: { storeId: WireId; tiers?: CustomerTier[] }) {
  const dialogs = useDialogPile<{ preview: CustomerImportPreview; progress: void }>()
  const [progress, setProgress] = useState<CustomerImportProgress | null>(null)

  // parseContactsCsv throws inside the chain, so a file without usable contacts ends in the same
  // catch as an unreadable one, and no preview opens.
  const read = (file: File) =>
    void readText(file)
      .then((text) => dialogs.open('preview', { fileName: file.name, ...parseContactsCsv(text) }))
      .catch((error: unknown) => showFailure(error, 'Error al leer el archivo'))

  // importContactsInBatches reports once before its first await, so progress is already set when
  // the progress dialog is drawn, and a second run doesn't start with the end of the first.
  const run = async (contacts: CustomerImportContact[], tierId?: WireId) => {
    dialogs.replace('preview', 'progress')
    const { imported, existing, errors } = await importContactsInBatches(
      contacts,
      // The summary counts refusals, so the single batches show no toast.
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
