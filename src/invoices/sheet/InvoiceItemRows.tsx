/*
 * Turns the items of an order into bare table rows, so it has to be placed inside a table body.
 * The order's documents are read once for the whole list, and each item is matched with its own.
 * `Product` then decides where the link to that document goes: on the product's name, or on the
 * options that refer to it. While an item has no document address, its answers and photos stand in
 * for the link.
 */
import { FileText } from 'lucide-react'
import type { ReactNode } from 'react'
import { clockNote, storeClock } from '@/core/dates/venezuela'
import { formatAmount, formatMoment } from '@/core/format'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { useOrderDocuments } from '@/documents/queries'
import { resolveDocumentUrl } from '@/documents/resolveDocumentUrl'
import { SentPhotos } from '@/documents/SentPhotos'
import { triggerKeywordOf } from '@/documents/triggers'
import { amountText } from '@/options/optionText'
import type { OrderItem } from '@/store/orders/orderRecords'
import type { NamedColor } from '@/store/products/colorNames'
import type { ProductModifier } from '@/store/records'

interface InvoiceItemRowsProps {
  /**
   * May be missing, and is still passed to the documents hook, since a hook can't be skipped.
   */
  orderId: WireId | null | undefined
  /**
   * Without a list no rows are drawn, and the table's body stays empty.
   */
  items: readonly OrderItem[] | null | undefined
  /** Reads a colour from an option's name; each page has its own rule. */
  parseModifierColorFromName: (name: unknown) => NamedColor
}

/** The sold lines as rows with four cells: product, quantity, unit price and total. */
export function InvoiceItemRows({
  orderId,
  items,
  parseModifierColorFromName,
}: InvoiceItemRowsProps) {
  const reading = useOrderDocuments(orderId)
  // The empty default lets the rows appear while the documents are loading or can't be read; they
  // just have no links.
  const { data: documents = [] } = reading
  // The documents are made once the store accepts the order, perhaps while the buyer waits here.
  useRefetchOnNews(reading)
  return items?.map((item, index) => {
    // If several documents name the same item, the first one is used.
    const document = documents.find(({ order_item_id }) => sameId(order_item_id, item.id))
    // The price of one unit. At 2.50 and a quantity of 3 the last cell shows 7.50; the options'
    // surcharges aren't added here.
    const price = toNumber(item.price_usdt)
    // The index keeps keys apart when a product is sold on two lines: product 7 on the first two
    // gives `7-0` and `7-1`.
    return (
      <tr
        key={`${item.product_id ?? index}-${index}`}
        className="break-inside-avoid border-t border-line align-top *:py-3 print:*:py-1.5"
      >
        <td className="pr-2 wrap-anywhere">
          <Product
            {...{ item, parseModifierColorFromName }}
            documentUrl={resolveDocumentUrl(document?.pdf_url)}
          />
        </td>
        <td className="px-1.5 text-right">{item.quantity}</td>
        <td className="px-1.5 text-right">{formatAmount(price)}</td>
        <td className="pl-1.5 text-right font-semibold">
          {formatAmount(price * toNumber(item.quantity))}
        </td>
      </tr>
    )
  })
}

/**
 * Any field may be absent, so the code below covers a missing name or group.
 */
type Modifier = Partial<ProductModifier>

/**
 * An empty group name counts as missing too. Such options share one heading with a group that is
 * really called "Extras".
 */
const groupOf = ({ group_name }: Modifier) => group_name || 'Extras'

/** Whether an option is named "… #refper": then its name links to the document. */
const isReference = ({ name }: Modifier) => triggerKeywordOf(name ?? '') === 'refper'

/**
 * Draws the first cell of a row: the name, the options by group, the trip's details and, without a
 * document, what the buyer sent.
 */
function Product({
  item: { product_name, modifiers, quantity, travel_booking, answers, photos },
  documentUrl,
  parseModifierColorFromName,
}: {
  item: OrderItem
  documentUrl: string | undefined
} & Pick<InvoiceItemRowsProps, 'parseModifierColorFromName'>) {
  // Null entries must go first, because `groupOf` and `isReference` take fields out of each option
  // and would throw on null.
  const chosen = modifiers?.filter((modifier) => modifier !== null) ?? []
  // A set keeps the order of first appearance. Options of the groups Size, Sauce, Size give two
  // headings, Size and then Sauce, with both sizes under the first.
  const groups = new Set(chosen.map(groupOf))
  // The product's name may still hold an earlier time of departure.
  const departure = storeClock(travel_booking?.metadata?.departure_at)
  // The name carries the link only if no option is a reference. Otherwise each reference option
  // links to the same document, and the name stays plain.
  return (
    <>
      <DocumentLink url={chosen.some(isReference) ? undefined : documentUrl}>
        <span className="font-semibold">{product_name || 'Producto'}</span>
      </DocumentLink>
      {[...groups].map((group) => (
        <div key={group} className="mt-1 flex flex-wrap items-center gap-1 text-note text-soft">
          {group}:
          {chosen
            .filter((modifier) => groupOf(modifier) === group)
            .map((modifier, index) => (
              <DocumentLink key={index} url={isReference(modifier) ? documentUrl : undefined}>
                <Option
                  {...{ modifier, quantity }}
                  look={parseModifierColorFromName(modifier.name)}
                />
              </DocumentLink>
            ))}
        </div>
      ))}
      {departure && (
        <p className="mt-1 text-note font-medium">
          Salida: {formatMoment(departure)}
          {clockNote()}
        </p>
      )}
      {travel_booking?.passengers?.map((passenger, seat) => (
        <p key={seat} className="text-note text-soft first-of-type:mt-1">
          Pasajero {seat + 1}:{' '}
          {[passenger?.full_name, passenger?.document_id].filter(Boolean).join(', ') || '-'}
        </p>
      ))}
      {/* Until its document is made, a line shows its answers: they tell forty shirts apart. */}
      {!documentUrl && (
        <p className="text-note font-medium empty:hidden">
          {answers?.[0] && <span className="mr-3">✍️ {answers.join(' · ')}</span>}
          <SentPhotos of={photos} />
        </p>
      )}
    </>
  )
}

/**
 * Without an address the children are returned bare, so callers can wrap a name or an option
 * without checking first. The PDF badge is left off the paper.
 */
const DocumentLink = ({ url, children }: { url: string | undefined; children: ReactNode }) =>
  url ? (
    <a href={url} target="_blank" rel="noopener noreferrer" className="text-accent">
      <span className="underline">{children}</span>{' '}
      <span className="inline-flex items-center gap-1 rounded-md border border-accent/50 px-1.5 align-middle text-[0.6875rem] font-bold print:hidden">
        <FileText className="size-3" />
        PDF
      </span>
    </a>
  ) : (
    children
  )

/**
 * Draws one option as a pill. A label read from the name replaces the name itself, and a colour
 * adds a swatch, which `print-color-adjust` keeps on paper, where browsers tend to drop
 * backgrounds.
 */
function Option({
  modifier,
  look: { label, color },
  quantity,
}: {
  modifier: Modifier
  look: NamedColor
  /**
   * The quantity of the whole line, shown only beside a colour: three shirts in red read "x3"
   * after the option.
   */
  quantity: number
}) {
  // Only a positive surcharge is shown; zero or a reduction adds no text to the pill.
  const extra = toNumber(modifier.price_adjustment_usdt)
  return (
    <span className="inline-flex items-center gap-1 rounded-full border border-line px-2 py-0.5">
      {color && (
        <span
          className="size-3 shrink-0 rounded-full border border-line [print-color-adjust:exact]"
          style={{ background: color }}
        />
      )}
      {label || modifier.name}
      {amountText(modifier)}
      {color && ` x${quantity}`}
      {extra > 0 && ` (+${formatAmount(extra)})`}
    </span>
  )
}
