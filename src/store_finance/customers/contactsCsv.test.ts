/*
 * Checks both parsers against small address books: a Google export that both must read alike,
 * single cells with phones, e-mails and documents, files without contacts, and a list with other
 * titles.
 */
import { expect, test } from 'vitest'
import { parseAnyContacts, parseContactsCsv } from './contactsCsv'

/**
 * Phone 2 stands before Phone 1, so taking the first phone column would find "0212" and not the
 * mobile number. The quoted note runs over two lines, which a plain split at line ends would tear
 * apart.
 */
const GOOGLE = [
  '\u{FEFF}First Name,Middle Name,Last Name,Phonetic First Name,Notes,E-mail 1 - Value,Phone 2 - Value,Phone 1 - Value',
  'Ana,,"Gil, hija",,"Pan los lunes\r\ny ""cachitos""",ana@correo.example,0212,(0414) 555-01.02',
  'Sin,,Nada,,,,,',
].join('\r\n')

test.each([parseContactsCsv, parseAnyContacts])(
  'a Google export keeps a contact with a long note',
  (parse) => {
    // "Sin Nada" has neither a phone number nor an e-mail.
    expect(parse(GOOGLE).leftOut).toBe(1)
    expect(parse(GOOGLE).contacts).toEqual([
      {
        name: 'Ana Gil, hija',
        phone: '+584145550102',
        email: 'ana@correo.example',
        ci_prefix: 'V',
        ci_number: '',
      },
    ])
  },
)

// A number that has the country code but no plus, such as "584145550102", isn't completed and
// leaves the phone empty.
test.each([
  ['424 5550102,,e-8.123', { phone: '+584245550102', ci_prefix: 'E', ci_number: '8123' }],
  ['04145550102,,J-40512876-3', { ci_prefix: 'J', ci_number: '405128763' }],
  ['04145550102,,V-12345678-9', { ci_prefix: 'V', ci_number: '12345678' }],
  ['+34 600 123 456,,J123', { phone: '+34600123456', ci_prefix: 'V', ci_number: '123' }],
  ['0212-5550102,a@b.c,', { phone: '', email: 'a@b.c' }],
  ['584145550102,a@b.c,', { phone: '' }],
  ['+58 0414 5550102,,', { phone: '+584145550102' }],
  ['0212-5551122 ::: 0414-555 99 11,a@b.c ::: d@e.f,', { phone: '+584145559911', email: 'a@b.c' }],
  ['x@y.z,,', { phone: '', email: 'x@y.z' }],
  ['x@y.z,a@b.c,', { email: 'a@b.c' }],
])('the cells %s', (cells, contact) => {
  expect(parseContactsCsv(`Nombre,TELÉFONO,Correo,Cedula\nAna,${cells}`).contacts).toMatchObject([
    contact,
  ])
})

// Semicolons don't separate cells, so the second file has one cell in its row, and a row needs
// two.
test.each([
  ['nombre,telefono\n \n', 'está vacío'],
  ['nombre;telefono\nAna;04145550102', 'No se encontraron contactos'],
])('%j gives no contact', (text, reason) => {
  expect(() => parseContactsCsv(text)).toThrow(reason)
})

test('any other list is taken as it is', () => {
  // "0212 1" stays as it is and Luis is kept without a phone or an e-mail; parseContactsCsv would
  // leave both out.
  expect(
    parseAnyContacts('Nombre completo,Tel. móvil\r\n"Ana",0212 1\r\nLuis,\r\n').contacts,
  ).toEqual([
    { name: 'Ana', phone: '0212 1', email: '' },
    { name: 'Luis', phone: '', email: '' },
  ])
})
