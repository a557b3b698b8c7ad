import { toast } from '@/ui/toast'
import { mapSearchUrl, openMapWithAutoClose } from '@/transport/openMap'

const FAILURES: Record<number, string> = {
  1: 'Debes permitir el acceso a tu ubicación para usar esta opción',
  2: 'No se pudo determinar tu ubicación. Intenta nuevamente',
  3: 'La búsqueda de ubicación tardó demasiado. Intenta de nuevo',
}

const askForPosition = () =>
  new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, {
      enableHighAccuracy: true,
      timeout: 15_000,
      maximumAge: 60_000,
    })
  })

/** Finds the device and hands over its place as a map link, which a driver can open. */
export async function locateDevice(onFound: (mapLink: string) => void): Promise<void> {
  if (!('geolocation' in navigator)) {
    toast.error('Tu navegador no permite obtener la ubicación automáticamente')
    return
  }
  const notice = toast.loading('Obteniendo tu ubicación...')
  try {
    const { latitude, longitude } = (await askForPosition()).coords
    if (!Number.isFinite(latitude) || !Number.isFinite(longitude)) {
      toast.error('No se pudo interpretar tu ubicación')
      return
    }
    const link = mapSearchUrl(`${latitude},${longitude}`)
    onFound(link)
    openMapWithAutoClose(link, 5000)
  } catch (error) {
    const { code } = error as Partial<GeolocationPositionError>
    toast.error(FAILURES[code ?? 0] ?? 'Ocurrió un error al obtener tu ubicación')
  } finally {
    toast.dismiss(notice)
  }
}
