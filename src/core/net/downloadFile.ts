import { isInApp } from '@/core/inApp'
import { loadCode } from '@/core/screens/loadCode'
import { toast } from '@/ui/overlays/toast'

/** The file stays in memory for this long: Safari reads it only after asking whether to save it. */
const READ_WITHIN_MS = 40_000

/** Shows how to get a file, or a printed page, where the application itself can't save it. */
export async function showWayToFile(file?: Blob | string, page?: string): Promise<void> {
  try {
    const { showUnkeptFile } = await loadCode(() => import('@/core/files/unkeptFile'))
    showUnkeptFile(file, page)
  } catch {
    toast.error('Aquí no se puede guardar este archivo.')
  }
}

/**
 * Saves a file, given as its content or as an address such as a data URL. Where the application
 * can't save files, it tells the user how to get this one, and throws.
 */
export function downloadFile(file: Blob | string, fileName: string): void {
  if (isInApp()) {
    void showWayToFile(file)
    throw Object.assign(new Error('no file is kept here'), { wasSaid: true })
  }
  const isAddress = typeof file === 'string'
  const link = document.createElement('a')
  link.href = isAddress ? file : URL.createObjectURL(file)
  link.download = fileName
  link.click()
  if (!isAddress) setTimeout(() => URL.revokeObjectURL(link.href), READ_WITHIN_MS)
}
