import type { Locator, Page } from '@playwright/test'
import { bingo } from '../backend/games/bingo/bingo.ts'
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

/** She has a ride under way, and it is her turn in each of these games. */
const VALERIA = PEOPLE.valeria.id
const LUIS = PEOPLE.luis.id
const draft = { name: '', host_id: VALERIA, mode: 'coins' } as const

function dealPoker(backend: Backend) {
  const table = new Tables(backend, poker).create({
    ...draft,
    max_players: 6,
    poker: newPoker('no_limit', 1, 2),
  })
  const dealer = new Dealer(table)
  dealer.sit(VALERIA, 1, 50)
  dealer.sit(LUIS, 0, 50)
  dealer.deal()
  if (table.room.poker.hand?.toAct?.seat === 0) dealer.act(LUIS, { action_type: 'call' })
  return `/poker/table/${table.room.code}`
}

function dealCaida(backend: Backend) {
  const table = new Tables(backend, caida).create(
    { ...draft, max_players: 4, caida: { bet_amount: 1 } },
    1,
  )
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
      // The seat next to the buttons, down to its bet.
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

/** Whether each is what one hits near its upper edge, in its middle and near its lower edge. */
const areFree = (parts: Locator) =>
  parts.evaluateAll((elements) =>
    elements.map((element) => {
      const { left, top, width, height } = element.getBoundingClientRect()
      return [0.1, 0.5, 0.9].every((part) => {
        const hit = document.elementFromPoint(left + width / 2, top + height * part)
        return hit !== null && (element.contains(hit) || hit.contains(element))
      })
    }),
  )

for (const [name, open, playedWith] of GAMES) {
  test(`nothing lies over ${name}, with a ride under way and a bingo room just left`, async ({
    player,
    backend,
  }) => {
    backend.world.users.find(({ id }) => id === VALERIA)!.coins_balance = 500
    const { presence, room } = new Tables(backend, bingo).get('482913')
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
      if (height > 390) {
        await expect(page.getByTitle('Solicitud de transporte activa')).toBeVisible()
        await expect(page.getByTitle('Volver a la sala #482913')).toBeVisible()
      }
      for (const part of playedWith(page)) {
        await expect(part.first()).toBeInViewport()
        expect(await areFree(part), `${width} × ${height}`).not.toContain(false)
      }
    }
  })
}
