import { isInApp } from '@/core/inApp'
import { readPosition } from '@/core/places/devicePosition'
import { mapSearchUrl, openMapWithAutoClose } from '@/transport/openMap'
import { toast } from '@/ui/overlays/toast'

const FAILURES = {
  unsupported: 'Tu navegador no permite obtener la ubicación automáticamente',
  denied: 'Debes permitir el acceso a tu ubicación para usar esta opción',
  unavailable: 'No se pudo determinar tu ubicación. Intenta nuevamente',
  timeout: 'La búsqueda de ubicación tardó demasiado. Intenta de nuevo',
  otherwise: 'Ocurrió un error al obtener tu ubicación',
}

/**
 * Finds the device and gives its place as a map link, which a driver can open. Some phones take
 * long: by then the answer may no longer be awaited.
 */
export async function locateDevice(
  isAwaited: () => boolean,
  onFound: (mapLink: string) => void,
): Promise<void> {
  const notice = toast.loading('Obteniendo tu ubicación...')
  const { point, failure } = await readPosition(
    { timeout: 15_000, maximumAge: 60_000, answersWithin: 20_000 },
    FAILURES,
  )
  toast.dismiss(notice)
  if (!isAwaited()) return
  if (!point || !Number.isFinite(point.lat + point.lng)) {
    toast.error(failure ?? 'No se pudo interpretar tu ubicación')
    return
  }
  const link = mapSearchUrl(`${point.lat},${point.lng}`)
  onFound(link)
  // Inside an application the map's window doesn't close by itself, and the buyer is stuck there.
  if (!isInApp()) openMapWithAutoClose(link, 5000)
}
