/*
 * Looks at game rooms as a player meets them: whether the controls are free, whether the list of
 * games leads to the right lobby, and whether somebody short of Fires is offered more at the
 * entrance. Tables are set up with the back end's own game modules instead of clicks, and the page
 * then opens their address. `GAMES` and `ENTRANCES` hold one row for each case, and the loops
 * below them turn each row into a test. Their functions receive that test's back end, so a table
 * exists only where it is needed.
 */
import type { Locator, Page } from '@playwright/test'
import { bingo } from '../backend/games/bingo/bingo.ts'
import { createRoom } from '../backend/games/bingo/calls.ts'
import { caida } from '../backend/games/caida/caida.ts'
import * as caidaPlay from '../backend/games/caida/play.ts'
import { Dealer } from '../backend/games/poker/Dealer.ts'
import { poker } from '../backend/games/poker/poker.ts'
import { newPoker } from '../backend/games/poker/pokerRoom.ts'
import { Tables } from '../backend/games/tables.ts'
import { begin, duelFor } from '../backend/games/tictactoe/duel.ts'
import { ticTacToe } from '../backend/games/tictactoe/ticTacToe.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { expect, test } from './players.ts'

/** In each of these games it is Valeria's turn. She also has a ride under way. */
const VALERIA = PEOPLE.valeria.id
const LUIS = PEOPLE.luis.id
/**
 * With coins as the stake, these tables don't depend on anybody's Fires.
 */
const draft = { name: '', host_id: VALERIA, mode: 'coins' } as const

function dealPoker(backend: Backend) {
  const table = new Tables(backend, poker).create({
    ...draft,
    max_players: 6,
    poker: newPoker('no_limit', 1, 2),
  })
  // Both players have to sit before the cards are dealt. The hand starts with blinds of 1 and 2
  // and 50 in front of each.
  const dealer = new Dealer(table)
  dealer.sit(VALERIA, 1, 50)
  dealer.sit(LUIS, 0, 50)
  dealer.deal()
  // If the turn falls to Luis in seat 0 first, he calls, which passes it to Valeria. If she is
  // first already, nothing has to happen.
  if (table.room.poker.hand?.toAct?.seat === 0) dealer.act(LUIS, { action_type: 'call' })
  return `/poker/table/${table.room.code}`
}

function dealCaida(backend: Backend) {
  const table = new Tables(backend, caida).create(
    { ...draft, max_players: 4, caida: { bet_amount: 1 } },
    1,
  )
  // Only Luis joins, because the host counts as a player from the creation of the room. As host,
  // Valeria can then start the game.
  caidaPlay.join(table, LUIS)
  caidaPlay.start(table, VALERIA)
  return `/caida/room/${table.room.code}`
}

function beginDuel(backend: Backend) {
  const duel = new Tables(backend, ticTacToe).create({ ...draft, ...duelFor(1) }, 1)
  duel.seat(LUIS, 1)
  begin(duel)
  return `/tictactoe/room/${duel.room.code}`
}

/**
 * A row holds the game's name, a function that prepares a table and returns its address, and one
 * that finds what a player needs to see or press there.
 */
const GAMES: [string, (backend: Backend) => string, (page: Page) => Locator[]][] = [
  [
    'roulette',
    () => '/roulette/room/640271',
    (page) => [
      page.getByRole('button', { name: '¡Girar!' }),
      page.getByRole('group', { name: 'Ficha' }).getByRole('button'),
    ],
  ],
  [
    'poker',
    dealPoker,
    (page) => [
      page.getByRole('group', { name: 'Tu jugada' }).getByRole('button', { name: /^[A-Z]/ }),
      page.getByRole('group', { name: 'Tus cartas' }).getByRole('img'),
      // The seat next to the buttons, with its bet.
      page.getByRole('group', { name: 'luis' }),
      page.getByRole('timer'),
    ],
  ],
  [
    'caída',
    dealCaida,
    (page) => [
      page.getByRole('group', { name: 'Tu mano' }).getByRole('button'),
      page.getByText('¡Tu Turno!'),
    ],
  ],
  [
    'La Vieja',
    beginDuel,
    (page) => [
      page.getByRole('group', { name: 'Tablero' }).getByRole('button'),
      page.getByRole('timer'),
      page.getByText('¡Es tu turno!'),
    ],
  ],
]

/**
 * Whether nothing covers the elements near their upper edge, in the middle and near their lower
 * edge.
 */
const areFree = (parts: Locator) =>
  parts.evaluateAll((elements) =>
    elements.map((element) => {
      // Both calls use coordinates of the viewport. For a button at 600 that is 40 high, the
      // points lie at 604, 620 and 636.
      const { left, top, width, height } = element.getBoundingClientRect()
      return [0.1, 0.5, 0.9].every((part) => {
        const hit = document.elementFromPoint(left + width / 2, top + height * part)
        // A point outside the viewport hits nothing and counts as covered. A hit on a child is
        // fine, and so is one on a surrounding element, as when the part itself lets the pointer
        // through.
        return hit !== null && (element.contains(hit) || hit.contains(element))
      })
    }),
  )

for (const [name, open, playedWith] of GAMES) {
  test(`nothing covers ${name} during a ride and after leaving a bingo room`, async ({
    player,
    backend,
  }) => {
    // Precedes the call of `open`, which seats her at tables that are played for coins.
    backend.world.users.find(({ id }) => id === VALERIA)!.coins_balance = 500
    const { presence, room } = new Tables(backend, bingo).get('482913')
    // She becomes a player of the bingo room, connects and leaves again. That is what makes the
    // page offer a way back.
    room.player_ids.push(VALERIA)
    presence.connect(VALERIA, 'left')
    presence.disconnect('left')
    const { page } = await player('valeria')
    const path = open(backend)
    for (const [width, height] of [
      [360, 640],
      [390, 844],
      [1280, 844],
      [844, 390],
    ] as const) {
      await page.setViewportSize({ width, height })
      await page.goto(path)
      // On a phone held sideways the two buttons aren't required to show, but the game's parts
      // must still be free.
      if (height > 390) {
        await expect(page.getByTitle('Solicitud de transporte activa')).toBeVisible()
        await expect(page.getByTitle('Volver a la sala #482913')).toBeVisible()
      }
      for (const part of playedWith(page)) {
        // This waits until the part is drawn, whereas the next line measures just once. It also
        // makes sure that there is something to measure, since an empty list would pass there.
        await expect(part.first()).toBeInViewport()
        expect(await areFree(part), `${width} × ${height}`).not.toContain(false)
      }
    }
  })
}

test('every game is reached by a press, and one in development only by its testers', async ({
  player,
}) => {
  const { page } = await player('maria', '/games')
  const more = page.getByRole('list', { name: 'Más juegos' })
  const arena = page.getByRole('button', { name: /^Dizurede Zezad/ })
  for (const [name, path] of [
    [/^Caída/, '/caida/lobby'],
    [/^Póker/, '/poker/lobby'],
    [/^Ruleta/, '/roulette/lobby'],
    [/^Rifas/, '/raffles'],
  ] as const) {
    await more.getByRole('button', { name }).click()
    await expect(page).toHaveURL(path)
    await page.goBack()
  }
  // Maria isn't a tester, so the game in development has no button for her. Rosa finds it below.
  await expect(arena).toHaveCount(0)

  // The entry keeps the id and changes the name: the page must show the new name and still lead to
  // the same lobby.
  const catalogue = [{ id: 'poker', name: 'Mesas de póker', description: '' }]
  await page.route('**/api/games/list', (route) => route.fulfill({ json: catalogue }))
  await page.reload()
  await expect(more.getByRole('button')).toHaveCount(3)
  await page.getByRole('button', { name: /^Mesas de póker/ }).click()
  await expect(page).toHaveURL('/poker/lobby')

  const rosa = await player('rosa', '/games')
  await rosa.page.getByRole('button', { name: /^Dizurede Zezad/ }).click()
  await expect(rosa.page).toHaveURL('/moba/lobby')
})

/** Opens a bingo room whose cards cost 6 Fires. */
function openBingo(backend: Backend, hostId: string): string {
  // `createRoom` takes the whole user, not just the id.
  const host = backend.world.users.find(({ id }) => id === hostId)!
  const { room } = createRoom(new Tables(backend, bingo), host, {
    mode: '75',
    pattern_type: 'line',
    card_cost: 6,
    currency_type: 'fires',
    max_players: 4,
    max_cards_per_player: 3,
    is_public: true,
  })
  return room.code
}

/**
 * Games that cost more than Valeria's 0,60 Fires: the name, how many she lacks, and how she enters.
 */
const ENTRANCES: [string, string, (backend: Backend, page: Page) => Promise<void>][] = [
  [
    'bingo',
    '5,40',
    async (backend, page) => {
      // One card costs 6, and 6 − 0,60 leaves 5,40 missing.
      const code = openBingo(backend, LUIS)
      await page.goto('/bingo')
      await page.getByRole('button', { name: new RegExp(`^Sala #${code}`) }).click()
      await page.getByRole('button', { name: 'Unirse', exact: true }).click()
    },
  ],
  [
    "a bingo's waiting room",
    '11,40',
    async (backend, page) => {
      // Valeria is the host here and so already inside. Two cards cost 12, and 12 − 0,60 leaves
      // 11,40.
      await page.goto(`/bingo/v2/room/${openBingo(backend, VALERIA)}`)
      await page.getByRole('textbox', { name: 'Cartones' }).fill('2')
      await page.getByRole('button', { name: 'Comprar Cartones' }).click()
    },
  ],
  [
    'poker',
    '39,40',
    async (backend, page) => {
      const { room } = new Tables(backend, poker).create({
        ...draft,
        mode: 'fires',
        max_players: 6,
        poker: newPoker('no_limit', 1, 2),
      })
      // The amount in the seat's dialog is left as proposed. A shortage of 39,40 means that it
      // proposes 40.
      await page.goto(`/poker/table/${room.code}`)
      await page.getByRole('button', { name: 'Sentarse en el asiento 1' }).click()
      await page.getByRole('button', { name: 'Sentarse', exact: true }).click()
    },
  ],
  [
    "a friend's code of La Vieja",
    '0,40',
    async (backend, page) => {
      // The room is private, so the code is the way in. `duelFor(1)` comes first in the object, so
      // the fields after it win over any of the same name.
      const { room } = new Tables(backend, ticTacToe).create(
        { ...duelFor(1), name: '', host_id: LUIS, mode: 'fires', is_public: false },
        1,
      )
      await page.goto('/tictactoe/lobby')
      await page.getByLabel('Código de sala').fill(room.code)
      await page.getByRole('button', { name: 'Unirse', exact: true }).click()
    },
  ],
  [
    'caída',
    '0,40',
    async (backend, page) => {
      const { room } = new Tables(backend, caida).create(
        { name: '', host_id: LUIS, mode: 'fires', max_players: 4, caida: { bet_amount: 1 } },
        1,
      )
      await page.goto(`/caida/room/${room.code}`)
      await page.getByRole('button', { name: /^Unirse por/ }).click()
    },
  ],
]

for (const [name, missing, enter] of ENTRANCES) {
  test(`a player with too few Fires for ${name} can buy them there`, async ({
    player,
    backend,
  }) => {
    const { page } = await player('valeria')
    // Set before `enter` opens a page, so that the page and the back end agree on 0,60.
    backend.world.users.find(({ id }) => id === VALERIA)!.fires_balance = 0.6
    await enter(backend, page)
    // There is no space before the number because the two stand in separate elements, whose texts
    // are joined directly.
    await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toContainText(
      `Te faltan${missing} 🔥`,
    )
    await page.getByRole('button', { name: 'Comprar Fuegos' }).click()
    await expect(page.getByRole('dialog', { name: 'Comprar Fuegos' })).toBeVisible()
    // The offer replaces the error message: a shortage must not be reported twice.
    await expect(page.getByRole('alert')).toHaveCount(0)
  })
}

test('a full room is reported as full, and offers no Fires', async ({ player, backend }) => {
  const { page } = await player('valeria')
  backend.world.users.find(({ id }) => id === VALERIA)!.fires_balance = 0.6
  // The host fills the only place. Valeria also has too little for the stake of 1, so both reasons
  // apply, and the full room has to win: Fires wouldn't help her.
  const { room } = new Tables(backend, caida).create(
    { name: '', host_id: LUIS, mode: 'fires', max_players: 1, caida: { bet_amount: 1 } },
    1,
  )
  await page.goto(`/caida/room/${room.code}`)
  await page.getByRole('button', { name: /^Unirse por/ }).click()
  await expect(page.getByText('La sala está llena')).toBeVisible()
  await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toBeHidden()
})
