/*
 * Serves a store's register of customers: listing, export, search, entry at the till, import,
 * verification and past orders. Reads go through registerOf, while changes are made to the stored
 * entries in world.storeCustomers, so the next read shows them. An entry without an account
 * carries a random user_id, by which orders refer to it as they would to an account. Staff rights
 * are checked before a route reads or changes the register; entering and searching need no special
 * right, the rest do. A verification succeeds only after a code was requested for the same entry
 * and channel.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { toCsv } from '@/core/files/csv'
import { toAmountText, toNumber } from '@/core/numbers'
import { normalizeVenezuelanPhone } from '@/core/phones'
import { plainText } from '@/core/search'
import type { WireId } from '@/core/wire'
import type {
  Customer,
  CustomerFilters,
  CustomerImportContact,
  CustomerList,
  CustomerOrder,
  FoundCustomer,
  ImportResults,
  NewCustomer,
} from '@/store/people/customers'
import { hasCustomersAccess } from '@/store/people/staffRights'
import { ONE_TIME_CODE } from '../accounts/signIn.ts'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import { acceptSessionCookie } from '../server/sessionCookie.ts'
import { userIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { buyerIdOf, customerIn, customersOf, registerOf } from '../store/register.ts'
import { ordersOf } from '../store/sales.ts'
import { customersState, type StoredCustomer } from './customerSeed.ts'
import { defaultTierOf, tierIn } from './customerTiers.ts'

const matching = searchPeople<FoundCustomer>(
  ({ display_name, full_name, username, ci_full, phone, email }) => [
    display_name,
    // The name that the staff have entered, which may differ from the account's.
    full_name,
    username,
    ci_full,
    phone,
    email,
  ],
)

/** A customer is active once they have bought something. */
const isBuyer = ({ orders_count }: Customer) => toNumber(orders_count) > 0

/**
 * A filter that is absent lets everybody through. Any status other than 'all' and 'active' selects
 * those without purchases: for 'inactive' and a count of 0, false === false keeps the customer.
 */
function narrowed(register: Customer[], query: Request['query']): Customer[] {
  const { search, status = 'all', source, tier_id } = query as Partial<CustomerFilters>
  return (search ? register.filter(matching(search)) : register).filter(
    (customer) =>
      (status === 'all' || isBuyer(customer) === (status === 'active')) &&
      (!source || customer.source === source) &&
      (!tier_id || customer.tier_id === tier_id),
  )
}

/**
 * The pagination counts the customers left after filtering, but the stats cover the whole
 * register, so they stay the same while staff search. With 41 kept and a limit of 20, page 2 is
 * slice(20, 40) and there are 3 pages.
 */
function pagedList(register: Customer[], query: Request['query']): CustomerList {
  // Pages count from 1. A missing or zero value falls back to the default, which also keeps the
  // division by limit from dividing by zero.
  const [page, limit] = [toNumber(query.page) || 1, toNumber(query.limit) || 20]
  const kept = narrowed(register, query)
  const buyers = register.filter(isBuyer).length
  return {
    clients: kept.slice((page - 1) * limit, page * limit),
    pagination: { page, limit, total: kept.length, totalPages: Math.ceil(kept.length / limit) },
    stats: {
      total_customers: register.length,
      verified_phone: register.filter(({ is_phone_verified }) => is_phone_verified).length,
      buyers,
      inactive: register.length - buyers,
    },
  }
}

/**
 * Builds an entry but doesn't store it; entry and import each decide that afterwards. Blank phone,
 * email and document become null, which the callers rely on to tell what is missing. 'V' and
 * '9876543' give 'V-9876543'.
 */
const withoutAccount = (
  store_id: WireId,
  { name, phone, email, ci_prefix, ci_number }: CustomerImportContact,
): StoredCustomer => ({
  id: randomUUID(),
  user_id: randomUUID(),
  store_id,
  full_name: name.trim(),
  ci_full: ci_number ? `${ci_prefix}-${ci_number}` : null,
  phone: normalizeVenezuelanPhone(phone) || null,
  email: email.trim().toLowerCase() || null,
})

/**
 * The customer that a new entry corrects. No screen can edit one, so staff enter them again: two of
 * name, document and phone are then the same.
 */
function mistypedBefore(world: World, typed: StoredCustomer): StoredCustomer | undefined {
  // The facts are compared place by place, so their order must be the same on both sides. Names
  // are compared after plainText.
  const factsOf = ({ full_name, ci_full, phone }: StoredCustomer) => [
    plainText(full_name ?? ''),
    ci_full,
    phone,
  ]
  const facts = factsOf(typed)
  // An entry without a phone corrects nothing.
  if (!facts.every(Boolean)) return undefined
  // Exactly two facts must agree. With all three the entry is a plain repeat, and with one it is
  // somebody else; neither is a correction. People with an account are left out, so their entries
  // aren't overwritten here. As the typed facts are all present, a null in a stored entry can't
  // count as agreement.
  return customersOf(world, typed.store_id).find(
    (one) =>
      !userIn(world, one.user_id) &&
      factsOf(one).filter((fact, place) => fact === facts[place]).length === 2,
  )
}

/**
 * Changes the stored entry in place. Its id and user_id stay, so that existing orders remain
 * linked to it, and a newly typed email is not taken over.
 */
function correct(world: World, known: StoredCustomer, typed: StoredCustomer): void {
  const { full_name, ci_full, phone } = typed
  // Their orders get the new phone too, for the person who brings them.
  for (const { guest_id, invoice } of ordersOf(world, known.store_id)) {
    // Compares with the old phone, so this loop must run before the entry gets the new one. An
    // invoice with another contact's phone is left alone.
    const isTheirs = guest_id === known.user_id && invoice.customer?.phone === known.phone
    if (isTheirs && phone) invoice.customer = { ...invoice.customer, phone }
  }
  // The verification was for the old number. The comparison must also come before the assignment
  // below, after which both phones would be equal.
  if (phone !== known.phone) known.is_phone_verified = false
  Object.assign(known, { full_name, ci_full, phone })
}

/** A customer as the till and the product editor find them, with the id that orders use. */
const asFound = ({
  user_id,
  full_name,
  ci_full,
  phone,
  email,
  tier_id = null,
  is_cai,
  discount_percentage = null,
}: Customer): FoundCustomer => ({
  id: user_id,
  full_name,
  display_name: full_name,
  ci_full,
  phone,
  email,
  tier_id,
  is_cai,
  discount_percentage,
  is_store_customer: true,
})

/** A store's register of customers. */
export const customers: Family = {
  state: customersState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/customers', (req, res) => {
      // The search is open to all staff, as the till needs a customer's discount.
      backend.staffOf(req, req.params.id, req.query.search ? undefined : hasCustomersAccess)
      const register = registerOf(world, req.params.id)
      // The shape of the answer depends on the page: with one it is an object with pagination and
      // stats, without one a bare array.
      res.json(req.query.page ? pagedList(register, req.query) : register)
    })

    router.get('/store/:id/customers/export', (req, res) => {
      acceptSessionCookie(req)
      backend.staffOf(req, req.params.id, hasCustomersAccess)
      // Uses the same filters as the list but no paging, so the file holds all customers that
      // match.
      const rows = narrowed(registerOf(world, req.params.id), req.query).map((customer) => ({
        Nombre: customer.display_name,
        CI: customer.ci_full,
        Teléfono: customer.phone,
        Correo: customer.email,
        Nivel: customer.tier_name,
        Compras: customer.orders_count,
        'Total USD': toAmountText(customer.total_usdt),
      }))
      res.attachment(`clientes-${backend.storeOf(req.params.id).slug}.csv`).send(toCsv(rows))
    })

    // Searches all accounts and the store's customers without one, so that the till can also find
    // a person who is new to this store.
    router.get('/store/:id/customers/search', (req, res) => {
      backend.staffOf(req, req.params.id)
      const register = registerOf(world, req.params.id)
      // Keyed by user_id, which for a customer with an account is the account's id. That is how an
      // account below picks up the entered name, document and tier.
      const customerWith = new Map(register.map((customer) => [customer.user_id, customer]))
      const people = world.users.map((user): FoundCustomer => ({
        id: user.id,
        full_name: customerWith.get(user.id)?.full_name ?? user.display_name,
        ci_full: customerWith.get(user.id)?.ci_full,
        display_name: user.display_name,
        username: user.username,
        phone: user.phone,
        email: user.email,
        tier_id: customerWith.get(user.id)?.tier_id ?? null,
        discount_percentage: customerWith.get(user.id)?.discount_percentage ?? null,
        is_store_customer: customerWith.has(user.id),
      }))
      // A repeated q arrives as an array, which is treated as an empty text.
      const text = typeof req.query.q === 'string' ? req.query.q : ''
      // Register entries whose account is already among the people are dropped, or the same person
      // would be found twice.
      const hasAccount = new Set<WireId>(world.users.map(({ id }) => id))
      const found = [
        ...people,
        ...register.filter(({ user_id }) => !hasAccount.has(user_id)).map(asFound),
      ].filter(matching(text))
      const isOwn = ({ is_store_customer }: FoundCustomer) => is_store_customer
      // The store's own customers come first, and only then is the list cut. With 3 own and 25
      // other matches, the answer holds the 3 and 17 of the others; cutting first could lose the
      // own ones.
      res.json([...found.filter(isOwn), ...found.filter((one) => !isOwn(one))].slice(0, 20))
    })

    router.post('/store/:id/customers', (req, res) => {
      backend.staffOf(req, req.params.id)
      const typed = req.body as NewCustomer
      // The email may be missing from the body, but withoutAccount trims it, so it needs a text.
      const customer = withoutAccount(req.params.id, {
        ...typed,
        name: typed.full_name,
        email: typed.email ?? '',
      })
      if (!customer.full_name || !customer.ci_full)
        return refuse(400, 'Faltan el nombre o el documento')
      // Must be known before the check for duplicates: the entry being corrected usually has the
      // typed document already, and would otherwise block its own correction.
      const mistyped = mistypedBefore(world, customer)
      const others = customersOf(world, req.params.id).filter((one) => one !== mistyped)
      // Documents are unique within a store. This also refuses a plain repeat and a correction to
      // a document that another customer has.
      if (others.some(({ ci_full }) => ci_full === customer.ci_full)) {
        return refuse(409, 'Ya existe un cliente con ese documento')
      }
      // A customer who has bought with their account, under the same phone, is the same person:
      // their entry gets name and document.
      const account = world.users.find(
        ({ phone, is_phone_verified }) => is_phone_verified && phone === customer.phone,
      )
      const known = account && customerIn(world, req.params.id, account.id)
      const { full_name, ci_full } = customer
      // A correction goes first. Next comes an account's entry without a document, which is
      // completed rather than doubled; one that already has a document is not overwritten. In the
      // remaining cases a new entry goes to the front.
      if (mistyped) correct(world, mistyped, customer)
      else if (known && !known.ci_full) Object.assign(known, { full_name, ci_full })
      else world.storeCustomers.unshift({ ...customer, source: 'pos' })
      // After a correction the stored entry keeps its own user_id, while the one in customer was
      // never stored. The answer is therefore read back from the register by document, so that its
      // id works in orders.
      const listed = registerOf(world, req.params.id).find((one) => one.ci_full === ci_full)
      res.json(asFound(listed ?? customer))
    })

    router.post('/store/:id/customers/import', (req, res) => {
      const storeId = req.params.id
      backend.staffOf(req, storeId, hasCustomersAccess)
      const { contacts, tier_id } = req.body as {
        contacts: CustomerImportContact[]
        tier_id?: WireId
      }
      const tier = tier_id ? tierIn(world, storeId, tier_id) : defaultTierOf(world, storeId)
      // Holds phones and emails together, as either is enough to recognise a customer.
      const known = new Set(
        registerOf(world, storeId).flatMap(({ phone, email }) => [phone, email]),
      )
      const results: ImportResults = { imported: 0, existing: 0, errors: 0 }
      for (const contact of contacts) {
        const customer = withoutAccount(storeId, contact)
        const ways = [customer.phone, customer.email].filter(Boolean)
        // A contact with neither phone nor email can't be recognised again, so it counts as an
        // error and the import goes on.
        if (ways.length === 0) results.errors++
        else if (ways.some((way) => known.has(way))) results.existing++
        else {
          // Makes repeats within the same import count as existing: two contacts with one phone
          // give 1 imported and 1 existing.
          for (const way of ways) known.add(way)
          world.storeCustomers.push({ ...customer, source: 'import', tier_id: tier.id })
          results.imported++
        }
      }
      res.json({ results })
    })

    // Looks the customer up by the entry's own id, not by the user_id that orders and the search
    // use.
    const toVerify = (req: Request<{ id: string; customer: string }>) => {
      backend.staffOf(req, req.params.id, hasCustomersAccess)
      return (
        customersOf(world, req.params.id).find(({ id }) => id === req.params.customer) ??
        refuse(404, 'Cliente no encontrado')
      )
    }

    router.post('/store/:id/customers/:customer/verify-:channel', (req, res) => {
      // The key ties a code to one entry and one channel. Asking twice leaves a single pending
      // code.
      world.sentCodes.add(`${toVerify(req).id}:${req.params.channel}`)
      res.json({ success: true })
    })

    router.post('/store/:id/customers/:customer/verify', (req, res) => {
      const customer = toVerify(req)
      const { channel, code } = req.body as { channel: string; code: string }
      // delete returns true only if a code was pending, so each request allows one success. It
      // runs only when the code is right, and a wrong attempt therefore leaves the pending one
      // usable.
      if (code !== ONE_TIME_CODE || !world.sentCodes.delete(`${customer.id}:${channel}`)) {
        return refuse(400, 'Código incorrecto o expirado')
      }
      const now = new Date().toISOString()
      if (channel === 'email') customer.verified_email_at = now
      else Object.assign(customer, { is_phone_verified: true, verified_phone_at: now })
      res.json({ success: true })
    })

    router.get('/store/:id/orders', (req, res) => {
      backend.staffOf(req, req.params.id, hasCustomersAccess)
      // Filtered before paging, or a page would hold fewer orders than asked for.
      const bought = ordersOf(world, req.params.id).filter(
        (order) => buyerIdOf(order) === req.query.customer_id,
      )
      const orders = pageOf(bought, req.query).map(
        ({ id, invoice_number, created_at, status, total_usdt }): CustomerOrder => ({
          id,
          order_number: invoice_number,
          created_at,
          status,
          total_usdt,
        }),
      )
      res.json({ orders })
    })
  },
}
