/*
 * Checks that records kept on a device stay readable when one of their fields is missing. RECORDS
 * pairs each shape with a whole record, partly taken from the device data in keptDevices.json and
 * partly written by hand. For each pair the test stores the record through `read`, then stores and
 * reads again each thinner copy that `lacking` makes of it. A result must survive a second reading
 * unchanged, and `isZeroed` must find no amount that became 0. The reads share one storage key,
 * each overwriting the last, so nothing needs clearing between tests.
 */
import { expect, test } from 'vitest'
import { sentCode } from '@/accounts/password/codeRequest'
import { keptWork } from '@/catalogue/editor/useProductForm'
import { blankDraft, keptDraft } from '@/catalogue/purchaseForm/draft'
import { droppedWork } from '@/catalogue/travel/usePlanEditor'
import { writtenLines } from '@/chat/messages/useOutbox'
import { keptHeard } from '@/chat/unread/unread'
import { readKept, type Shape } from '@/core/kept'
import { savedAccount } from '@/core/session/account/savedAccounts'
import { stubStorage } from '@/core/stubStorage'
import { attemptShape } from '@/core/writes/mayBeOpen'
import { keptEdits } from '@/documents/cv/keptEdits'
import { sentTower } from '@/games/arena/defence/keptTowers'
import { keptScore } from '@/games/arena/defence/sendScore'
import { keptResult } from '@/games/arena/story/useStory'
import { keptWish } from '@/options/unusedHold'
import { keptCharge } from '@/pos/checkout/charge'
import { pendingPayment } from '@/pos/checkout/useQrPayment'
import { keptAnswers } from '@/pos/options/PosModifierDialog'
import { keptSale } from '@/pos/sale/keptSale'
import { posDraft } from '@/pos/sale/useDrafts'
import { keptChange } from '@/pos/screen/useLastSale'
import { keptBook } from '@/pos/tables/guestBook'
import { keptRelease } from '@/pos/tables/releases'
import { openPurchase } from '@/raffles/purchase/openPurchase'
import { membership } from '@/store/people/staffMemberships'
import { keptOrder as sellersOrder } from '@/store_dashboard/sellers/useOrderForm'
import { keptPurchase } from '@/storefront/checkout/keptPurchase'
import { begunPayment } from '@/storefront/checkout/paymentDraft'
import { keptLine } from '@/storefront/globalCart/keptLine'
import { keptChoice } from '@/storefront/page/keptChoice'
import { placedOrder } from '@/storefront/page/usePlacedOrder'
import { keptChosen, keptEntries } from '@/storefront/product/entered'
import { saidPlaces } from '@/transport/form/useRideForm'
import { begunPurchase } from '@/wallet/begunPurchase'
import { payoutForm } from '@/wallet/begunWithdrawal'
import { awaitedPurchase } from '@/wallet/buy/awaited'
import { recentLink } from '@/wallet/qr/recentLinks'
import { keptOrder as withdrawalOrder } from '@/wallet/withdrawal/useWithdrawal'
import { PEOPLE, STORES } from '../../backend/server/people.ts'
import devices from '../../tests/keptDevices.json' with { type: 'json' }

/**
 * The record that a device keeps under a key with this ending, without a draft's times; of a list,
 * the first row.
 */
function on(person: keyof typeof devices, name: string): any {
  // Both storages are searched as one, and where they share a key the session's text wins. The
  // first key with the ending counts, so an ending has to be long enough to fit one key only. If
  // none fits, the destructuring throws while RECORDS is being built, and no test of this file
  // runs.
  const { local, session } = devices[person]
  const [, text] = Object.entries({ ...local, ...session }).find(([key]) => key.endsWith(name))!
  const kept = JSON.parse(text)
  // Only the outermost `keptAt` and `endsAt` go. Times deeper down, such as those inside a `kept`
  // part that a caller picks out, stay in the record.
  const { keptAt: _, endsAt: _end, ...record } = Array.isArray(kept) ? kept[0] : kept
  return record
}

/**
 * The device's keys contain these ids, so they come from the same lists as the server's people and
 * stores instead of being written out here.
 */
const [MARIA, SOFIA, ESPIGA] = [PEOPLE.maria.id, PEOPLE.sofia.id, STORES.espiga.id]
const hold = { hold_id: 'h1', start_at: '2099-01-05T14:00:00.000Z' }
const letter = {
  template_id: 'carta',
  template_name: 'Carta',
  trigger_keyword: 'carta',
  field_values: { nombre: 'Ana' },
}
/**
 * The ending needs Sofia's id: `sale:` and the store alone would also fit her `qr-sale:` key. The
 * two parts are reused below for the lines to take off a table.
 */
const { account, cart } = on('sofia', `${SOFIA}:sale:${ESPIGA}`)

/**
 * Each record should be whole, because `lacking` can only take away what is there: an optional
 * field that is absent here is never tested. Amounts should differ from 0 for the same reason, as
 * a 0 that stays 0 tells nothing. Where the device wraps a record in a larger one, the row picks
 * the part that its shape describes, such as `.kept`, `.form` or `payments[0]`.
 */
const RECORDS: Record<string, [Shape<any>, object]> = {
  'what was sent': [attemptShape, on('maria', `attempt_v1:transfer:${MARIA}`)],
  'an order': [keptPurchase, on('maria', `attempt_v1:purchase:${MARIA}`).kept],
  'a charge': [keptCharge, on('sofia', `sale:${ESPIGA}:${SOFIA}`).kept],
  'a withdrawal': [withdrawalOrder, on('maria', `withdrawal:${MARIA}`).kept.input],
  'a line of the cart': [keptLine, on('maria', `store_cart_v1:${MARIA}`)],
  'an hour in the cart': [
    keptLine,
    { ...on('maria', `store_cart_v1:${MARIA}`), appointment: hold },
  ],
  'a letter in the cart': [
    keptLine,
    { ...on('maria', `store_cart_v1:${MARIA}`), doc_forms: [letter] },
  ],
  'a begun payment': [begunPayment, on('maria', `payment:${ESPIGA}`)],
  'an order that was placed': [
    placedOrder,
    { storeId: 7, invoiceNumber: 12, customerId: 'ana', placedAt: 1798831544081 },
  ],
  'a chosen product': [keptChosen, { id: 'pan', modifiers: { Relleno: ['carne'] }, quantity: 2 }],
  'what was entered for it': [
    keptEntries,
    {
      typed: { carta: { nombre: 'Ana' } },
      passengers: [{ full_name: 'Ana Rivas', document_id: 'V1' }],
      offer: { offer_id: 'o1', claim_id: 'c1', discount_percent: 50 },
    },
  ],
  'a choice before the login': [
    keptChoice,
    { productId: 'pan', choice: { quantity: 2 }, keptAt: 1798831544081 },
  ],
  'an unused hour': [keptWish, { id: 'w1', hold, holder: 'ana' }],
  'a begun purchase of Fires': [begunPurchase, on('maria', ':purchase')],
  'awaited Fires': [awaitedPurchase, on('maria', 'awaited-purchases')],
  'a begun withdrawal': [payoutForm, on('maria', ':withdrawal').form],
  'a payment link': [recentLink, { url: 'https://a.test', openedAt: '2027-01-01T19:20:39Z' }],
  'a code for a password': [sentCode, { channel: 'email', endsAt: 1798831544081 }],
  'an account of the device': [
    savedAccount,
    { id: 'ana', username: 'ana', display_name: 'Ana', avatar_url: null, token: 't', addedAt: '' },
  ],
  'a sale on the counter': [keptSale, on('sofia', `${SOFIA}:sale:${ESPIGA}`)],
  'an invoice set aside': [posDraft, on('luis', 'pos_drafts_la-espiga')],
  'the guests of the tables': [keptBook, on('sofia', `shop:tables:${ESPIGA}`)],
  'lines to take off a table': [
    keptRelease,
    { saleKey: 's1', label: 'Mesa 2', account, gone: cart, mayBeDone: true },
  ],
  'change that is due': [keptChange, on('sofia', `change:${ESPIGA}`)],
  'a payment by QR': [pendingPayment, on('sofia', `qr-sale:${ESPIGA}`).payments[0]],
  'answers at the till': [
    keptAnswers,
    { documents: [letter], typed: { carta: { nombre: 'Ana' } }, selection: {}, quantity: 2 },
  ],
  "a seller's order": [
    sellersOrder,
    { lines: [{ product: { id: 'pan', name: 'Pan' }, quantity: 3 }], notes: 'Hoy', place: 'Aquí' },
  ],
  'a job': [membership, on('sofia', `staff_memberships_${SOFIA}`)],
  'a new product': [keptWork, { ...on('luis', `product:${ESPIGA}:new`), over: { name: '' } }],
  'a purchase of goods': [keptDraft, blankDraft()],
  "a trip's plan": [droppedWork, { productId: 'roques', typed: {}, over: {} }],
  'a CV': [
    keptEdits,
    { content: { cv_data: { name: 'Ana' }, template_id: 3, style_config: {} }, keptAt: '2027' },
  ],
  'raffle numbers': [openPurchase, on('rosa', 'raffle-purchase:730114')],
  "a ride's places": [saidPlaces, on('maria', 'ride-places')],
  'a written line': [writtenLines, [on('maria', `chat:global:{"userId":"${MARIA}"}`)]],
  'talks with stores': [
    keptHeard,
    {
      ...on('maria', 'store-messages'),
      unread: [{ side: 'staff', storeId: 's', conversationId: 4, wasAnnounced: true }],
    },
  ],
  'a won game': [keptScore, on('maria', 'game-results:revavuzu').result],
  'a won mission': [keptResult, { missionId: 'm4', score: 900, timeMs: 60000 }],
  'a tower': [sentTower, { type: 'basica', gridX: 14, gridY: 3, level: 2 }],
}

/**
 * `typeof null` is 'object' too, and `Object.keys(null)` throws. Without the second condition, the
 * account's `avatar_url: null` would stop `lacking`. Lists count as objects, so the walk enters
 * them.
 */
const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null
/**
 * Going through JSON gives a deep copy and also drops fields that are undefined, as storing the
 * record would.
 */
const copyOf = (value: unknown) => JSON.parse(JSON.stringify(value))

/** Copies of a record that each lack one field, at any depth. */
function* lacking(value: object): Generator<object> {
  // For `{ a: 1, b: { c: 2 } }` this yields `{ b: { c: 2 } }`, then `{ a: 1 }`, then `{ a: 1, b:
  // {} }`: a field goes first as a whole, then piece by piece.
  for (const name of Object.keys(value)) {
    // A new copy for each name, so that the field removed in the previous round is back and just
    // one is missing at a time.
    const copy = copyOf(value)
    // A row of a list is not a field, so none is removed here; the recursion below still looks
    // inside the rows.
    if (!Array.isArray(value)) {
      delete copy[name]
      // Yields a copy of the copy, since `copy` is used again below after the caller has had its
      // turn.
      yield copyOf(copy)
    }
    const field = (value as Record<string, unknown>)[name]
    // `copy` may lack the field by now, so the thinner value is set under its name again.
    if (isObject(field)) for (const less of lacking(field)) yield copyOf({ ...copy, [name]: less })
  }
}

/** Whether a number of the whole record stands as 0 in the other one. A time may. */
const isZeroed = (whole: unknown, now: unknown): boolean =>
  isObject(whole) && isObject(now)
    ? Object.entries(whole).some(([name, value]) => isZeroed(value, now[name as keyof object]))
    : now === 0 && typeof whole === 'number' && whole !== 0 && whole < 1e12

const KEY = 'kept'
const stored = stubStorage('localStorage')
/**
 * Takes the same way as the application: the record becomes text in the storage, and `readKept`
 * gets only the key and the shape. The result is copied so that it compares as plain JSON. A
 * result of undefined would make `copyOf` throw and fail the test.
 */
function read(shape: Shape<unknown>, kept: unknown) {
  stored.set(KEY, JSON.stringify(kept))
  return copyOf(readKept(KEY, shape))
}

// Each record is a test of its own, named after its key in RECORDS. The first failed expectation
// ends that record's test, while the other records are still checked.
test.each(Object.entries(RECORDS))(
  '%s is read without any one of its fields',
  (_, [shape, kept]) => {
    // Comes first because the rest relies on it: if the shape dropped or changed a field of the
    // whole record, the thinner copies would say little about that field.
    expect(read(shape, kept), 'nothing of a whole one changes').toEqual(kept)
    for (const less of lacking(kept)) {
      const now = read(shape, less)
      // A value that the shape fills in has to be valid for the shape itself. Otherwise the record
      // would change again, or be refused, the next time it is stored and read.
      expect(read(shape, now), 'what is filled in can be read').toEqual(now)
      // A quantity of 3 that comes back as 0 fails; one that comes back as 1, or not at all,
      // passes. Numbers from 1e12 up count as times in milliseconds, so a `placedAt` of
      // 1798831544081 may become 0, but a `timeMs` of 60000 may not.
      expect(isZeroed(kept, now), `no amount turns into 0 in ${JSON.stringify(less)}`).toBe(false)
    }
  },
)
