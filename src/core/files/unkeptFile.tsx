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
  /** The page on which a browser can save the file, once its user has signed in there. */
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
 * Shows what an application can't save: a picture large, for a long press, and for any other file
 * the address at which a browser saves it.
 */
export function showUnkeptFile(
  file?: Blob | string,
  page = window.location.pathname + window.location.search,
): void {
  const address = publicOrigin() + page
  const made = file instanceof Blob && file.type.startsWith('image/') && URL.createObjectURL(file)
  // Only photos come as an address instead of a `Blob`.
  const given = typeof file === 'string' && /^(data:image\/|blob:)/.test(file) && file
  const picture = made || given || undefined
  // The part of the page that asked for the file may close, so this has a root of its own.
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  const clear = () => {
    root.unmount()
    place.remove()
    if (made) URL.revokeObjectURL(made)
  }
  root.render(<UnkeptFile {...{ picture, address }} onClosed={() => setTimeout(clear)} />)
}
