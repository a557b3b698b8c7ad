import { isInApp } from '@/core/inApp'
import { loadCode } from '@/core/screens/loadCode'
import { toast } from '@/ui/overlays/toast'

/** Safari reads a file only after asking whether to keep it. */
const READ_WITHIN_MS = 40_000

/** Says how to come by a file, or a printed page, where the application itself can't give it. */
export async function showWayToFile(file?: Blob | string, page?: string): Promise<void> {
  try {
    const { showUnkeptFile } = await loadCode(() => import('@/core/files/unkeptFile'))
    showUnkeptFile(file, page)
  } catch {
    toast.error('Aquí no se puede guardar este archivo.')
  }
}

/**
 * Hands a file to the browser to keep: its content, or an address such as a data URL. Throws where
 * none is kept, which its user has then been told.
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
