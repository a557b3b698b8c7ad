/*
 * Times what administrators do on a desktop, on a platform with many users, stores and requests. A
 * section is a path, a selector for its content and a record of labelled presses; `section` turns
 * these into a measure that visits the path, times each press in turn, then leaves and times the
 * way back. All sections share one `prepare`, and the small builders below make the presses.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../../../backend/server/people.ts'
import type { World } from '../../../backend/server/world.ts'
import { manyStores } from '../../bigStore.ts'
import { AIMS, type Figure, type Measure, ms } from '../measure.ts'

/** Repeats the first row until there are `count` rows; `next` gives the fields that differ. */
function grow<Row>(rows: Row[], count: number, next: (number: number) => Partial<Row>): void {
  // The new rows are shallow copies, so nested values of the first row are shared by all of them.
  // `rows` must not be empty, or the new ones would have only the fields from `next`.
  const [model] = rows
  // `next` gets the length before the push, so with 8 seeded rows the first new one is number 8. A
  // list that is already long enough stays as it is.
  while (rows.length < count) rows.push({ ...model!, ...next(rows.length) })
}

/** Fills the world as on a platform that has grown. */
function prepare(world: World) {
  const { users, stores, places, franchises, verifications, storeLeads } = world
  // These usernames begin with "maria", so the "mar" typed in the users' search matches them.
  grow(users, 100_000, (number) => ({ id: `user-${number}`, username: `maria${number}` }))
  stores.push(...manyStores(stores, 2000 - stores.length))
  // Serves both places and franchises. The names begin with "Centro", which the default search
  // text "cen" matches.
  const groupOf = (number: number) => ({
    id: number,
    slug: `c-${number}`,
    name: `Centro ${number}`,
  })
  grow(places, 200, groupOf)
  grow(franchises, 200, groupOf)
  grow(verifications, 500, (number) => ({ id: `kyc-${number}`, user_id: PEOPLE.maria.id }))
  grow(storeLeads, 500, (number) => ({ id: `lead-${number}` }))
}

/**
 * A press takes the page as an argument, so that the lists below can be written before any page
 * exists.
 */
type Press = (page: Page) => Promise<unknown>

// By CSS selectors: searching for a name among thousands of cards would keep the page busy.
const press =
  (selector: string): Press =>
  (page) =>
    page.locator(selector).first().click()
/**
 * The pause of 300 ms between keys gives the page time to answer one letter before the next
 * arrives.
 */
const type =
  (selector: string, text = 'cen'): Press =>
  (page) =>
    page.locator(selector).first().pressSequentially(text, { delay: 300 })
/**
 * Index 3 is the fourth option, so the list needs at least four.
 */
const choose =
  (selector: string): Press =>
  (page) =>
    page.locator(selector).first().selectOption({ index: 3 })
const escape: Press = (page) => page.keyboard.press('Escape')

const DIALOG = '[role=dialog]'
/**
 * Matches the buttons of all list items. With `:first-child` or `:last-child` added, it picks a
 * button by its place within its parent, which is how the users' section tells roles from stores.
 */
const CARD = 'main li button'
const rowOf = (list: string) => `ul[aria-label="${list}"] li`
const SEARCH = 'main input[type=search]'
/**
 * Counts from 1, as CSS does: `tab(2)` is the second tab.
 */
const tab = (place: number) => press(`main [role=tab]:nth-child(${place})`)

/** Measures what administrators do in a section; `content` selects what shows that it is there. */
const section = (path: string, content: string, presses: Record<string, Press>): Measure => ({
  name: `/admin/${path} of a grown platform`,
  as: 'mavo',
  isDesktop: true,
  prepare,
  async take(desktop) {
    await desktop.visit(`/admin/${path}`, content)
    const figures: Record<string, Figure> = {}
    // Runs in the order in which the labels are written. Each press starts from the screen that
    // the one before it left, so moving an `escape` would leave a dialog open for the next step.
    for (const [label, act] of Object.entries(presses)) {
      figures[label] = ms(await desktop.answerTo(act), AIMS.tap)
    }
    // Leaves through a link inside the app. Waiting for the other section's form makes sure that
    // `content` can't match the old screen when the way back is timed.
    await press('a[href="/admin/changelog"]')(desktop.page)
    await desktop.page.locator('main form').waitFor()
    const back = await desktop.timeUntil(content, press(`a[href="/admin/${path}"]`))
    return { ...figures, 'coming back': ms(back, AIMS.tap) }
  },
})

/**
 * A section with an empty record, such as the last one, gives only the figure for coming back.
 */
export const measures: Measure[] = [
  section('users', rowOf('Usuarios'), {
    'a letter of the search': type(SEARCH, 'mar'),
    'opening the roles': press(`${CARD}:first-child`),
    'a role': press(`${DIALOG} label`),
    'closing them': escape,
    'opening the stores': press(`${CARD}:last-child`),
    'a store': choose(`${DIALOG} select`),
    'closing them too': escape,
    'opening them again': press(`${CARD}:last-child`),
    'leaving them': escape,
  }),
  section('kyc', rowOf('Verificaciones pendientes'), {
    'opening a case': press(CARD),
    'another page': press('main nav button:last-child'),
  }),
  section('stores', rowOf('Tiendas'), {
    'opening a store': press(CARD),
    'a letter': type(`${DIALOG} input[placeholder]`),
    'a currency': press(`${DIALOG} fieldset label`),
    'a place': press(`${DIALOG} [class*=max-h] label`),
    'closing it': escape,
    'opening another one': press(`main li:nth-child(5) button`),
    'closing that': escape,
    'a new store': press('main header button'),
    'leaving it': escape,
  }),
  section('places', rowOf('Lugares'), {
    'a letter of the search': type(SEARCH),
    'opening a place': press(CARD),
    'a letter': type(`${DIALOG} input:not([type=file])`),
    'closing it': escape,
  }),
  section('franchises', rowOf('Franquicias'), {
    'a letter of the search': type(SEARCH),
    'opening a franchise': press(CARD),
    'closing it': escape,
  }),
  section('garage-sales', 'main [role=tab]', { communities: tab(2), 'forbidden words': tab(3) }),
  section('welcome', rowOf('Eventos'), {
    'a new rule': press('main header button'),
    'closing it': escape,
    'the gift form': tab(2),
    'a letter of its search': type(SEARCH, 'mar'),
    'choosing somebody': press(CARD),
  }),
  section('marketing', 'main [role=tab]', {
    'the plan': tab(2),
    offers: tab(3),
    'a letter': type('main form input'),
  }),
  section('store-leads', rowOf('Solicitudes'), {}),
]
