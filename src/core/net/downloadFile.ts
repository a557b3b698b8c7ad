/** Safari reads a file only after asking whether to keep it. */
const READ_WITHIN_MS = 40_000

/** Hands a file to the browser to keep: its content, or an address such as a data URL. */
export function downloadFile(file: Blob | string, fileName: string): void {
  const isAddress = typeof file === 'string'
  const link = document.createElement('a')
  link.href = isAddress ? file : URL.createObjectURL(file)
  link.download = fileName
  link.click()
  if (!isAddress) setTimeout(() => URL.revokeObjectURL(link.href), READ_WITHIN_MS)
}
