/*
 * Checks how typed, pasted or scanned links are read: where they lead, whether they are short
 * codes, which link a longer text contains and what a link is called. Most cases pass through
 * `readLink` with a fixed origin, so no browser window is needed.
 */
import { expect, test } from 'vitest'
import { destinationOf, linkInText, linkLabel, readLink, shortCodeOf } from './paymentLink'

const SITE = 'https://tarvoqor.example'

// Links of the site's own origin become paths with query and hash kept, and other web links stay
// full addresses. `//otra.example/pago` takes its scheme from the base address. Null means that
// the link opens nowhere.
test.each([
  ['/transport/pay/abc', { path: '/transport/pay/abc' }],
  [`${SITE}/store/cafe/qr?x=1#y`, { path: '/store/cafe/qr?x=1#y' }],
  ['https://otra.example/pago', { url: 'https://otra.example/pago' }],
  ['//otra.example/pago', { url: 'https://otra.example/pago' }],
  [`${SITE}//otra.example/pago`, null],
  ['mailto:ana@example.com', null],
  ['javascript:alert(1)', null],
  [`${SITE}/register?ref=rosa&next=%2Fmarket`, { path: '/registerqor23?ref=rosa&next=%2Fmarket' }],
])('in a browser %s leads to %j', (text, destination) => {
  expect(destinationOf(readLink(text, SITE)!, { origin: SITE, isNativeShell: false })).toEqual(
    destination,
  )
})

test('the Android shell opens links of the public site inside the application', () => {
  // Inside the shell the page's origin is localhost, so the public site is recognised by its host
  // name instead. The `ftp` case shows that the host alone is not enough.
  const page = { origin: 'https://localhost', isNativeShell: true }
  const lead = (text: string) => destinationOf(readLink(text, page.origin)!, page)
  expect(lead('https://www.tarvoqor.com/store/cafe/qr')).toEqual({ path: '/store/cafe/qr' })
  expect(lead('https://otra.example/pago')).toEqual({ url: 'https://otra.example/pago' })
  expect(lead('ftp://tarvoqor.com/x')).toBeNull()
})

// Six digits must make up the whole path; the host plays no part.
test.each([
  ['/482913', '482913'],
  ['https://q.example/482913', '482913'],
  ['/4829131', null],
  ['/48291a', null],
  ['/store/482913', null],
])('the short code of %s is %s', (text, code) => {
  expect(shortCodeOf(readLink(text, SITE)!)).toBe(code)
})

const LINK = `${SITE}/store/cafe/qr`
const ID = 'ab12-cd34-ef56-7890'
// The id may stand before or after the link. It joins the path ahead of any query, replaces a
// trailing slash neatly, and is not added again when the link already ends with it.
test.each([
  [` ${LINK} `, LINK],
  [`Pagar ${LINK} ${ID}`, `${LINK}/${ID}`],
  [`${ID}\n${LINK}/?mesa=4`, `${LINK}/${ID}?mesa=4`],
  [`Pagar ${LINK}/${ID} ${ID}`, `${LINK}/${ID}`],
  [`Paga el transporte aquí:\n${SITE}/transport/pay/abc`, `${SITE}/transport/pay/abc`],
  ['Pagar en caja', 'Pagar en caja'],
])('the link in %j is %s', (scanned, link) => {
  expect(linkInText(scanned)).toBe(link)
})

// A bare path has no host to parse, so the last case comes back unchanged and without the store's
// name.
test('a link is named after its store', () => {
  expect(linkLabel(`${LINK}?mesa=4`)).toBe('Tienda: cafe · /store/cafe/qr?mesa=4')
  expect(linkLabel(`${SITE}/transport/pay/abc`)).toBe('/transport/pay/abc')
  expect(linkLabel('/store/cafe')).toBe('/store/cafe')
})
