import { normalizeVenezuelanPhone } from '@/core/phones'

/** Phones as people write them, "0412-555 01 02" or "+58 412 5550102", and e-mail addresses. */
const CONTACT =
  /((?<!\d)(?:\+\d(?:[ .()-]*\d){9,12}|0[24]\d(?:[ .()-]*\d){8})(?!\d)|[\w.+-]+@[\w-]+(?:\.[\w-]+)+)/

const linkTo = (contact: string) =>
  contact.includes('@') ? `mailto:${contact}` : `tel:${normalizeVenezuelanPhone(contact)}`

/** A text whose phones and e-mail addresses are links, also inside a row that is one itself. */
export const ContactText = ({ text }: { text: string }) =>
  text.split(CONTACT).map((part, index) =>
    // `split` puts each contact between two plain texts.
    index % 2 === 0 ? (
      part
    ) : (
      <a key={index} href={linkTo(part)} className="relative font-semibold underline">
        {part}
      </a>
    ),
  )
