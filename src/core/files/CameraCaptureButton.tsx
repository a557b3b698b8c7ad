/*
 * A button that asks for the camera permission, takes one photo and hands it to its parent as a
 * File. Off the native platform it renders nothing. Refusals and errors are told by toast, and a
 * busy flag swaps the icon and blocks further presses until the attempt ends.
 */
import { Camera } from 'lucide-react'
import { useState } from 'react'
import { isNativePlatform, requestCameraPermission, takePhoto } from '@/core/device/nativeBridge'
import { logFailure } from '@/core/net/failures'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { Spinner } from '@/ui/Spinner'

const SIZES = { sm: '', md: 'size-12', lg: 'size-14 [&>svg]:size-6' }

/** Takes a photo with the device's camera. It shows only in the Android application. */
export function CameraCaptureButton({
  onPhotoTaken,
  size = 'md',
  disabled = false,
  className,
}: {
  onPhotoTaken: (photo: File) => void
  size?: keyof typeof SIZES
  disabled?: boolean
  className?: string
}) {
  const [isBusy, setIsBusy] = useState(false)
  // Comes after useState because React needs the same hooks to run at each render.
  if (!isNativePlatform()) return null

  const capture = async () => {
    if (!isNativePlatform()) {
      toast.error('La cámara solo está disponible en la aplicación móvil')
      return
    }
    setIsBusy(true)
    try {
      if (!(await requestCameraPermission())) {
        toast.error(
          'Se necesitan permisos de cámara para tomar fotos. Revisa los permisos de la app en la configuración de tu dispositivo.',
        )
        return
      }
      const photo = await takePhoto()
      // No photo isn't treated as an error: the attempt ends without a toast.
      if (!photo) return
      // Runs inside the try, so an error thrown by the parent's handler is reported as a failed
      // capture too.
      onPhotoTaken(photo)
      toast.success('Foto capturada exitosamente')
    } catch (error) {
      logFailure('Cámara:', error)
      toast.error('Error al capturar la foto')
    } finally {
      // Runs after the early returns above as well, so the button can't stay disabled.
      setIsBusy(false)
    }
  }

  return (
    <IconButton
      label={isBusy ? 'Capturando foto...' : 'Tomar foto con cámara'}
      icon={isBusy ? <Spinner label="Capturando foto..." /> : <Camera />}
      disabled={disabled || isBusy}
      onClick={() => void capture()}
      className={cx(SIZES[size], className)}
    />
  )
}
