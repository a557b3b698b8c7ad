import { readCsv } from '@/core/files/csv'
import { barePhone } from '@/core/phones'
import { digitsOf } from '@/core/typedNumbers'
import type { CustomerImportContact } from '@/store/people/customers'

const PHONE_TITLES = [
  /^phone 1 - value$/i,
  /^phone \d+ - value$/i,
  /^telefono$/i,
  /^teléfono$/i,
  /^phone$/i,
]
const EMAIL_TITLES = [/^e-mail 1 - value$/i, /^e-mail \d+ - value$/i, /^email$/i, /^correo$/i]

/** The column with the first matching title, tried rule by rule; -1 without one. */
const findFirstColumn = (headers: string[], rules: RegExp[]): number =>
  rules.map((rule) => headers.findIndex((title) => rule.test(title))).find((at) => at >= 0) ?? -1

const isGoogleExport = (headers: string[]) =>
  [/first name/i, /phone 1 - value/i].every((rule) => headers.some((title) => rule.test(title)))

/** Gives Venezuelan mobile numbers their country code; other numbers only lose their punctuation. */
const normalizeImportPhone = (text: string): string =>
  barePhone(text).replace(/^(?:0(?=4\d{9}$)|(?=4(?:12|14|16|24|26)\d{7}$))/, '+58')

const isWholeNumber = (phone: string) => /^\+\d{10,15}$/.test(phone)

/** Google writes several numbers or addresses of the same kind into one cell. */
const partsOf = (cell: string) => cell.split(':::').map((part) => part.trim())

function waysToReach(phoneCell: string, emailCell: string) {
  const [email = ''] = partsOf(emailCell)
  const isEmail = phoneCell.includes('@') && !/\d/.test(phoneCell)
  return {
    phone: partsOf(phoneCell).map(normalizeImportPhone).find(isWholeNumber) ?? '',
    email: email || (isEmail ? partsOf(phoneCell)[0]! : ''),
  }
}

/** Reads a document. A digit after a second dash is only kept for companies. */
function documentOf(cell: string) {
  const [letter = '', number = '', checkDigit = ''] = /^[vej]-/i.test(cell)
    ? cell.split('-')
    : ['V', cell]
  const ci_prefix = letter.toUpperCase()
  return { ci_prefix, ci_number: digitsOf(ci_prefix === 'J' ? number + checkDigit : number) }
}

export interface AddressBook {
  contacts: CustomerImportContact[]
  /** How many rows have neither a usable phone number nor an e-mail. */
  leftOut: number
}

/** The contacts of an address book that can be reached. Without any, it throws the text to show. */
export function parseContactsCsv(text: string): AddressBook {
  const [headers = [], ...rows] = readCsv(text, ',').map((cells) =>
    cells.map((cell) => cell.trim().replace(/^"|"$/g, '')),
  )
  if (rows.length === 0) throw new Error('El archivo CSV está vacío o no tiene datos')
  const column = (...rules: RegExp[]) => {
    const at = findFirstColumn(headers, rules)
    return (cells: string[]) => cells[at] ?? ''
  }
  const names = isGoogleExport(headers)
    ? [column(/first name/i), column(/middle name/i), column(/last name/i)]
    : [column(/^(nombre|name|display_name)$/i)]
  const phoneIn = column(...PHONE_TITLES)
  const emailIn = column(...EMAIL_TITLES)
  const documentIn = column(/^(ci|cedula|id)$/i)
  const contacts = rows
    .filter((cells) => cells.length >= 2)
    .map((cells) => ({
      name: names
        .map((partIn) => partIn(cells))
        .filter(Boolean)
        .join(' '),
      ...waysToReach(phoneIn(cells), emailIn(cells)),
      ...documentOf(documentIn(cells)),
    }))
    .filter(({ phone, email }) => phone || email)
  if (contacts.length === 0) throw new Error('No se encontraron contactos válidos en el archivo')
  return { contacts, leftOut: rows.length - contacts.length }
}

/** Reads any list by guessing its columns. Cells are taken as they are, and checked by the back end. */
export function parseAnyContacts(text: string): AddressBook {
  const [headers = [], ...rows] = text
    .split('\n')
    .map((line) => line.split(',').map((cell) => cell.trim().replaceAll('"', '')))
  // In Google's export the guess would take "Phonetic First Name" for the phone.
  if (isGoogleExport(headers)) return parseContactsCsv(text)
  const [name = -1, phone = -1, email = -1] = [
    /name|nombre/i,
    /phone|tel|valor/i,
    /email|correo/i,
  ].map((rule) => findFirstColumn(headers, [rule]))
  const contacts = rows
    .filter((cells) => cells.length >= 2)
    .map((cells) => ({
      name: cells[name] ?? '',
      phone: cells[phone] ?? '',
      email: cells[email] ?? '',
    }))
  return { contacts, leftOut: 0 }
}
