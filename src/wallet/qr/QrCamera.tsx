import { X } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { IconButton } from '@/ui/IconButton'
import { scanQrWithCamera } from './scanQrWithCamera'

/** Closed by a function, so that the focus returns to where it was. */
const showOverlay = (overlay: HTMLDialogElement) => {
  overlay.showModal()
  return () => overlay.close()
}

/** The camera over the whole page, until it has read a QR code or is closed. */
export function QrCamera({ onEnd }: { onEnd: (text: string | null) => void }) {
  const video = useRef<HTMLVideoElement>(null)
  const end = useEffectEvent(onEnd)

  useEffect(() => {
    const closing = new AbortController()
    void scanQrWithCamera(video.current!, closing.signal).then((text) => {
      if (!closing.signal.aborted) end(text)
    })
    return () => closing.abort()
  }, [])

  return (
    <dialog
      ref={showOverlay}
      aria-label="Escáner de QR"
      onCancel={(event) => {
        event.preventDefault()
        onEnd(null)
      }}
      // Escape closes only the camera, not the dialog below it.
      onKeyDown={(event) => event.stopPropagation()}
      className="m-0 size-full max-h-none max-w-none place-items-center bg-veil/86 p-4 open:grid"
    >
      <div className="relative aspect-square w-full max-w-[420px] overflow-hidden rounded-card bg-veil text-white">
        <video ref={video} muted playsInline autoPlay className="size-full object-cover" />
        <span className="absolute top-3 right-3">
          <IconButton label="Cerrar escáner" icon={<X />} onClick={() => onEnd(null)} />
        </span>
        <p className="absolute inset-x-0 bottom-0 bg-veil/70 p-4 text-center">
          Apunta la cámara al código QR. Puedes cerrar con ✕.
        </p>
      </div>
    </dialog>
  )
}
