/*
 * Describes the columns of customer tables and the pieces that their cells share. A cell draws
 * from one Customer and puts a dash or a few words in place of missing text. PURCHASE_COLUMNS can
 * be used alone and is also spread into REGISTER_COLUMNS, so a change there shows in both.
 * percentOf needs nothing but the discount, so it serves tiers and customers alike.
 */
import { formatCount, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Customer, CustomerTier } from '@/store/people/customers'
import { Badge } from '@/ui/Badge'
import type { Column } from '@/ui/lists/DataTable'

/** "12,5%" */
export const percentOf = ({ discount_percentage }: Pick<CustomerTier, 'discount_percentage'>) =>
  `${toNumber(discount_percentage).toLocaleString('es-VE')}%`

/**
 * The comparison with 0 matters: React would draw a bare 0 before && as "0", while false draws
 * nothing.
 */
export const DiscountLine = ({ customer, words }: { customer: Customer; words: string }) =>
  toNumber(customer.discount_percentage) > 0 && (
    <span className="text-note text-good @max-lg:ml-1 @lg:block">
      {percentOf(customer)} {words}
    </span>
  )

/** An e-mail address that breaks before its "@" or at other signs in a narrow column, and not inside a word. */
const Address = ({ children }: { children: string }) =>
  children.split(/(?=@)/).map((part) => (
    <span key={part} className="inline-block">
      {part
        .split(/(?<=[._-])/)
        .flatMap((piece, place) => [place > 0 && <wbr key={place} />, piece])}
    </span>
  ))

/**
 * An empty mark draws no badge, just like null.
 */
export const NameCell = ({ customer, mark }: { customer: Customer; mark?: string | null }) => (
  <span className="wrap-anywhere @lg:block @lg:min-w-24">
    {customer.display_name || 'Sin nombre'}
    <span className="flex flex-wrap items-center gap-x-1.5 text-note font-normal text-soft">
      <span>
        <Address>{`@${customer.username || 'user'}`}</Address>
      </span>
      {mark && (
        <span className="rounded-full border border-line px-1.5 whitespace-nowrap">{mark}</span>
      )}
    </span>
  </span>
)

/**
 * The empty text for "user" means no mark: the ?? in REGISTER_COLUMNS keeps it, where || would
 * turn it into "Import". A source that isn't listed here reads "Import", and a customer without a
 * source gets no mark.
 */
const SOURCE_MARKS: Record<string, string> = { user: '', seller: 'Vendedor', pos: 'POS' }

export const PURCHASE_COLUMNS: Column<Customer>[] = [
  { title: 'Compras', isNumber: true, cell: ({ orders_count }) => formatCount(orders_count) },
  { title: 'Total USD', isNumber: true, cell: ({ total_usdt }) => formatUsd(total_usdt) },
]

export const REGISTER_COLUMNS: Column<Customer>[] = [
  {
    title: 'Cliente',
    cell: (customer) => (
      <NameCell
        customer={customer}
        mark={customer.source && (SOURCE_MARKS[customer.source] ?? 'Import')}
      />
    ),
  },
  {
    title: 'CI',
    cell: ({ ci_full }) => <span className="whitespace-nowrap">{ci_full || '—'}</span>,
  },
  { title: 'Teléfono', cell: ({ phone }) => phone || '—' },
  {
    title: 'Correo',
    cell: ({ email }) =>
      email ? (
        <span className="wrap-anywhere @lg:block @lg:min-w-24">
          <Address>{email}</Address>
        </span>
      ) : (
        '—'
      ),
  },
  {
    title: 'Nivel',
    cell: (customer) => (
      <>
        {customer.tier_name || 'Sin nivel'}
        <DiscountLine customer={customer} words="desc." />
      </>
    ),
  },
  ...PURCHASE_COLUMNS,
  {
    title: 'Estado',
    // Either the flag or the date is enough to count as verified.
    cell: ({ is_phone_verified, verified_phone_at }) =>
      is_phone_verified || verified_phone_at ? (
        <Badge tone="good">Verificado</Badge>
      ) : (
        <Badge>Pendiente</Badge>
      ),
  },
]
