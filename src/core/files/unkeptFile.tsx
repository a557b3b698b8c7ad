import { Copy, ExternalLink } from 'lucide-react'
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { openInBrowser } from '@/core/device/openInBrowser'
import { copyLink } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

interface UnkeptFileProps {
  picture?: string
  /** Where a browser can give it: signed in there once, the file is a press away. */
  address: string
  onClosed: () => void
}

function UnkeptFile({ picture, address, onClosed }: UnkeptFileProps) {
  const [isOpen, setIsOpen] = useState(true)
  const title = picture ? 'Tu imagen' : 'Guardar o imprimir'
  return (
    <Dialog isOpen={isOpen} title={title} onClose={() => setIsOpen(false)} onClosed={onClosed}>
      {picture ? (
        <div className="grid gap-4">
          <p>Haz una captura de pantalla para guardarla.</p>
          <img
            src={picture}
            alt={title}
            className="mx-auto max-h-[72dvh] max-w-full rounded-field"
          />
        </div>
      ) : (
        <>
          <p className="pb-2">
            Aquí no se puede guardar este archivo. Abre esta página en tu navegador.
          </p>
          <DialogActions>
            <Button look="quiet" icon={<Copy />} onClick={() => void copyLink(address)}>
              Copiar enlace
            </Button>
            <Button icon={<ExternalLink />} onClick={() => void openInBrowser(address)}>
              Abrir
            </Button>
          </DialogActions>
        </>
      )}
    </Dialog>
  )
}

/**
 * Shows a picture large, and for any other file where it can be had: on its own page, else on this one
 * with its filters.
 */
export function showUnkeptFile(
  file?: Blob | string,
  page = window.location.pathname + window.location.search,
): void {
  const address = publicOrigin() + page
  const made = file instanceof Blob && file.type.startsWith('image/') && URL.createObjectURL(file)
  // Only photos come as an address of the page's own.
  const given = typeof file === 'string' && /^(data:image\/|blob:)/.test(file) && file
  const picture = made || given || undefined
  // What asks for a file may be closed by then, so this hangs on nothing of the page.
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  const clear = () => {
    root.unmount()
    place.remove()
    if (made) URL.revokeObjectURL(made)
  }
  root.render(<UnkeptFile {...{ picture, address }} onClosed={() => setTimeout(clear)} />)
}
