/*
 * Plays caída between two browser pages and one backend, whose live `match` the tests read and
 * change directly. `createRoom` and `begin` lead both players to a dealt hand, and `playTogether`
 * joins these steps for the tests that start in mid-game. Two clocks matter: `world.clock` drives
 * the turn limits on the backend, and the page's own clock drives what is on screen. Since the
 * pages follow the backend with a delay, the tests wait for the screen before they act or read
 * state.
 */
import type { StoredCaida } from '../backend/games/caida/play.ts'
import type { Backend } from '../backend/server/backend.ts'
import { seededChance } from '../backend/server/chance.ts'
import { cardName } from '../src/games/tables/caidaRecords.ts'
import { putAway } from './app.ts'
import { expect, type Player, test } from './players.ts'

const hand = ({ page }: Player) => page.getByRole('group', { name: 'Tu mano' }).getByRole('button')
const tableCards = ({ page }: Player) =>
  page.getByRole('list', { name: 'Cartas en la mesa' }).getByRole('img')

/**
 * The chance is seeded before the room exists, so each run deals the same cards. The waiting text
 * shows that the backend has made the room, which makes the last one in `rooms` the right one.
 */
async function createRoom(host: Player, { world }: Backend) {
  world.chance = seededChance(3)
  await host.page.getByRole('button', { name: 'Crear Sala' }).click()
  await host.page.getByRole('dialog').getByRole('button', { name: 'Crear Sala' }).click()
  await expect(host.page.getByText('Necesitas al menos 2 jugadores para comenzar.')).toBeVisible()
  return world.rooms.at(-1) as StoredCaida
}

/**
 * Both players have to be connected to the room before the start, or one could miss the deal. The
 * match exists only after it, hence the `!` on the result.
 */
async function begin(host: Player, guest: Player, room: StoredCaida) {
  await expect(guest.page.getByText('Esperando a que el anfitrión inicie...')).toBeVisible()
  await Promise.all([host.isIn(room.code), guest.isIn(room.code)])
  await host.page.getByRole('button', { name: 'Iniciar Partida' }).click()
  for (const one of [host, guest]) await expect(hand(one)).toHaveCount(3)
  return room.caida.match!
}

/** Maria opens a room, Luis comes by its link, and she begins. */
async function playTogether(
  player: (name: 'maria' | 'luis', path: string) => Promise<Player>,
  backend: Backend,
) {
  // Maria comes first, so she is `players[0]` and has the first turn. The tests that use this rely
  // on both.
  const maria = await player('maria', '/caida/lobby')
  const room = await createRoom(maria, backend)
  const luis = await player('luis', `/caida/room/${room.code}`)
  await luis.page.getByRole('button', { name: 'Unirse por 100 💰' }).click()
  return { maria, luis, room, match: await begin(maria, luis, room) }
}

test('two people play caída from the lobby to the payout', async ({ player, backend }) => {
  const [maria, luis] = [
    await player('maria', '/caida/lobby'),
    await player('luis', '/caida/lobby'),
  ]
  const room = await createRoom(maria, backend)
  // Luis is let in but doesn't hear of it. His history at the end has to show one stake, not two.
  backend.failNext({ call: 'POST /api/caida/join', losesAnswer: true })
  await luis.page.getByPlaceholder('Código').fill(room.code)
  await luis.page.getByRole('button', { name: 'Unirse', exact: true }).click()
  const match = await begin(maria, luis, room)
  await expect(luis.page.getByText('Cartas restantes: 36')).toBeVisible()
  // Maria begins, so this tap has to be refused.
  await hand(luis).first().click()
  await expect(luis.page.getByText('No es tu turno')).toBeVisible()

  // High scores let the match end after a few cards instead of a whole game.
  for (const one of match.players) one.score = 23
  for (const { page } of [maria, luis]) await page.clock.install()
  // `match` is the backend's own object, so `winner`, `turn` and the hands are current in each
  // round.
  while (!match.winner) {
    const { id, hand: cards } = match.players[match.turn]!
    const { page } = id === maria.id ? maria : luis
    const card = cards[0]!
    const button = page.getByRole('button', { name: cardName(card), exact: true })
    // The other player's screen has to show the new turn first: "¡Tu Turno!" may still stand there
    // from before.
    await expect((id === maria.id ? luis : maria).page.getByText('Turno de ')).toBeVisible()
    await expect(page.getByText('¡Tu Turno!')).toBeVisible()
    await button.press('Enter')
    // The card leaves the screen once the backend has taken it. Without this wait the next round
    // could read the old turn and play twice.
    await expect(button).toBeHidden()
  }

  const [winner, loser] = match.winner.id === maria.id ? [maria, luis] : [luis, maria]
  await expect(loser.page.getByText('se lleva 200 💰')).toBeVisible()
  await expect(winner.page.getByText('Estado: finished')).toBeVisible()
  // Ten seconds on the page's clock would end a passing notice. The result has to outlast them.
  await loser.page.clock.runFor(10_000)
  await expect(loser.page.getByText('se lleva 200 💰')).toBeVisible()
  await expect(hand(winner)).toHaveCount(0)
  expect(loser.history()).toEqual([['game_bet', -100]])
  // Both paid 100, and the winner takes the whole 200. The balance checked next is 2500 - 100 +
  // 200 = 2600.
  expect(winner.history()).toEqual([...loser.history(), ['game_win', 200]])
  // Polled, as the page stores the new balance a moment after the result appears.
  await expect
    .poll(() => winner.page.evaluate(() => JSON.parse(localStorage.user).coins_balance))
    .toBe(2600)
})

test('a player who leaves the lobby while a room is slow to open stays on the new page', async ({
  player,
  backend,
}) => {
  const { page } = await player('maria', '/caida/lobby')
  const call = 'POST /api/caida/create'
  backend.failNext({ call, delay: 5000 })
  await page.getByRole('button', { name: 'Crear Sala' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Crear Sala' }).click()
  // The request has to be on its way before Maria leaves, or there would be no late answer to
  // test.
  await expect.poll(() => backend.calls(call).length).toBe(1)
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Volver', exact: true }).click()
  await expect(page).toHaveURL('/games')
  await expect(page.getByText('Sala de Caída creada exitosamente')).toBeVisible()
  // The notice shows that the late answer has arrived, so only this second check proves that it
  // didn't pull her into the room.
  await expect(page).toHaveURL('/games')
})

test("a double tap on a deck's last card plays no card of the next deck", async ({
  player,
  backend,
}) => {
  const { maria, luis, match } = await playTogether(player, backend)
  // With no deck and one card each, Luis's card is the last, and playing it brings a new deal.
  match.deck = []
  for (const one of match.players) one.hand.splice(1)
  await hand(maria).first().click()
  await expect(hand(luis)).toHaveCount(1)
  // Each press is held for 150 ms, which gives the new hand time to appear under the second tap.
  await hand(luis).first().dblclick({ delay: 150 })
  await expect(luis.page.getByText('¡Tu Turno!')).toBeVisible()
  // Luis has the turn again, so a second tap that counted would leave two cards.
  await expect(hand(luis)).toHaveCount(3)
})

test('a lost connection costs no turn, plays no card late, and ends on the real table', async ({
  player,
  backend,
}) => {
  const { maria, luis, room, match } = await playTogether(player, backend)

  backend.world.clock.pass(30_000)
  await maria.loseSignal()
  await expect(maria.page.getByText('Reconectando...')).toBeVisible()
  await maria.isIn(room.code, false)
  // Tapped without a connection, this card must not be kept and sent later: Maria still has three
  // after she returns.
  await hand(maria).first().click()
  // Together 80 seconds have passed, more than the 60 after which the tests below see an absent
  // player's card played.
  backend.world.clock.pass(50_000)
  await maria.comeBack()
  await maria.isIn(room.code)
  expect(match.players[0]!.hand).toHaveLength(3)

  await luis.loseSignal()
  await luis.isIn(room.code, false)
  // Luis misses this move, so his table has to be fetched anew when he returns, not continued from
  // what he last saw.
  await hand(maria).last().click()
  await expect(hand(maria)).toHaveCount(2)
  await luis.comeBack()
  await expect(luis.page.getByText('¡Tu Turno!')).toBeVisible({ timeout: 20_000 })
  await expect(tableCards(luis)).toHaveCount(match.table.length)

  await luis.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await luis.page
    .getByRole('button', { name: /^Sala \d/ })
    .first()
    .click()
  await expect(hand(luis)).toHaveCount(3)
  // Going back in through the lobby opens the same seat. A second join could cost another stake.
  expect(backend.calls('POST /api/caida/join')).toHaveLength(1)
})

test('a player who leaves a waiting room for another screen gets the stake back', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', '/caida/lobby')
  const room = await createRoom(maria, backend)
  await maria.isIn(room.code)
  await maria.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(maria.page.getByRole('button', { name: `Sala ${room.code}` })).toBeVisible()
  // Ten minutes without Maria in the room bring back the 100, and just once.
  backend.world.clock.pass(10 * 60_000)
  expect(maria.history()).toEqual([
    ['game_bet', -100],
    ['game_refund', 100],
  ])
})

test('a player who opens another screen during the game holds nobody up, and can come back', async ({
  player,
  backend,
}) => {
  const { maria, luis, room, match } = await playTogether(player, backend)
  const { clock } = backend.world
  await luis.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(luis.page.getByRole('button', { name: `Sala ${room.code}` })).toBeVisible()

  clock.pass(1)
  await hand(maria).first().click()
  await expect(maria.page.getByText('Turno de luis')).toBeVisible()
  // The first missed turn gets the full minute before a card is played for Luis.
  clock.pass(60_000)
  await expect(maria.page.getByText('luis no está: se jugó por su turno.')).toBeVisible()
  await hand(maria).first().click()
  await expect(maria.page.getByText('Turno de luis')).toBeVisible()
  // He is known to be away now, so his next turn takes only a second and a half.
  clock.pass(1500)
  await expect(maria.page.getByText('¡Tu Turno!')).toBeVisible()

  const lobby = luis.page.getByRole('main')
  await lobby.getByRole('button', { name: `Sala ${room.code}` }).click()
  // Two cards were played for him, so one of three is left.
  await expect(hand(luis)).toHaveCount(1)
  await hand(maria).first().click()
  await expect(luis.page.getByText('¡Tu Turno!')).toBeVisible()
  // Back at the table he has his normal time again: after 30 seconds the turn is still his.
  clock.pass(30_000)
  expect(match.players[match.turn]!.id).toBe(luis.id)
})

test('a player who lets a turn pass with the phone away holds nobody up', async ({
  player,
  backend,
}) => {
  const { maria, luis } = await playTogether(player, backend)
  const { clock, pushes } = backend.world
  await putAway(luis.page)
  await hand(maria).first().click()
  // The push is sent some time after the move, so the list is checked until it holds one for Luis
  // and no other.
  await expect(() => expect(pushes).toMatchObject([{ user_id: luis.id }])).toPass()
  clock.pass(60_000)
  // One card was played for him when the minute ended: 3 - 1 = 2.
  await expect(hand(luis)).toHaveCount(2)
  await hand(maria).first().click()
  await expect(maria.page.getByText('Turno de luis')).toBeVisible()
  // Here too the second absent turn is short, though Luis never left the room's page.
  clock.pass(1500)
  await expect(maria.page.getByText('¡Tu Turno!')).toBeVisible()
})
