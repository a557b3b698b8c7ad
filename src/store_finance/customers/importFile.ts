import { readText } from '@/core/files/readText'
import type { WireId } from '@/core/wire'
import { parseAnyContacts } from './contactsCsv'
import { sendContacts } from './importContacts'

/** Imports the contacts of a file; `left` counts those that couldn't be imported. */
export async function importFile(storeId: WireId, file: File) {
  const { contacts, leftOut } = parseAnyContacts(await readText(file))
  const results = await sendContacts(storeId, contacts)
  return { ...results, left: results.errors + leftOut }
}
