/*
 * These tests play the arena game with two browsers against one back end: from the lobby's queue
 * or a room made by hand, over the ready marks and the start, to the match, its result and the
 * stakes. The helpers `meet` or `openForStake`, `becomeReady` and `begin` are used in that order.
 * The game's time stands still until a test passes it on, so a match advances just as far as a
 * test lets it. Tests also reach into the running match and move fighters or set kills, to get to
 * a result quickly, and then check what both players see.
 */
import type { CDPSession } from '@playwright/test'
import type { ArenaRoom } from '../backend/games/arena/match/room.ts'
import type { Backend } from '../backend/server/backend.ts'
import { button, comeBackTo, putAway } from './app.ts'
import { expect, type Player, test } from './players.ts'

const LOBBY = '/moba/lobby'

/**
 * Gives the back end's own object, not a copy, so changes to it act on the running game. The cast
 * hides that the result is undefined when no room has the code.
 */
const roomIn = ({ world }: Backend, code: string) =>
  world.rooms.find((room) => room.code === code) as ArenaRoom

/**
 * Also serves as a wait: it returns once the address ends in six digits, as in
 * `/moba/room/731902`, and then cuts off those six characters.
 */
async function codeOf({ page }: Player, screen: 'room' | 'play') {
  await expect(page).toHaveURL(new RegExp(`/moba/${screen}/\\d{6}$`))
  return page.url().slice(-6)
}

/** Brings two players from the queue into one room. */
async function meet(players: Player[]) {
  // Two loops, because an offer needs both players in the queue. In a single loop the first player
  // would wait for an offer before the second has even pressed.
  for (const { page } of players) await button(page, /^1v1/).click()
  for (const { page } of players) {
    await expect(page.getByText('Partida encontrada!')).toBeVisible()
    await button(page, 'Aceptar').click()
  }
  return codeOf(players[0]!, 'room')
}

/** The host opens a room for a stake, and the guest comes by its link. */
async function openForStake(host: Player, guest: Player) {
  // The stake keeps the amount that the form suggests. The guest can come only after the host's
  // address has shown the code.
  await button(host.page, 'Crear Sala').click()
  await host.page.getByText('Apuesta Fuegos').click()
  await button(host.page, 'Crear').click()
  const code = await codeOf(host, 'room')
  await guest.page.goto(`/moba/room/${code}`)
  return code
}

async function becomeReady(players: Player[], code: string) {
  for (const { page, isIn } of players) {
    // Each player must have arrived in this room before the press.
    await isIn(code)
    await button(page, 'Marcar Listo').click()
  }
}

/** Lets the match run until the condition holds. */
const playUntil = ({ clock }: Backend['world'], holds: () => boolean | Promise<boolean>) =>
  expect
    .poll(
      () => {
        // Each attempt passes 50 ms of the game's time and then looks, with a real pause of 30 ms
        // for the network and the browsers. The limit of 60 seconds is real time too.
        clock.pass(50)
        return holds()
      },
      { intervals: [30], timeout: 60_000 },
    )
    .toBe(true)

/** Starts the match. The first player is the host. */
async function begin({ world }: Backend, players: Player[], code: string) {
  await becomeReady(players, code)
  await button(players[0]!.page, 'Iniciar').click()
  // Both pages must have reached the match before its time starts to run.
  for (const player of players) await codeOf(player, 'play')
  world.clock.pass(4000)
  // A slow connection may miss the first update, and no other comes while the clock stands still.
  for (const { page } of players) {
    // Here each attempt passes a little time, which brings further updates until the field is
    // drawn.
    await playUntil(world, () => page.locator('canvas').isVisible())
  }
}

function fightersIn(backend: Backend, code: string, ...players: Player[]) {
  // Needs a match that has begun. The fighters are the live ones, in the order in which the
  // players were given and not in the order of the battle.
  const { fighters } = roomIn(backend, code).arena.match!.battle
  return players.map((player) => fighters.find(({ id }) => id === player.id)!)
}

test('two people meet in the queue, play a duel with the keyboard, and its rematch', async ({
  player,
  backend,
}) => {
  // The two are fetched one after the other. The second person's user name is "admin", whatever
  // the variable is called, and that is the name in messages to the rival.
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  const code = await meet([rosa, ana])
  await button(ana.page, /^Pulse Gunner/).click()
  await begin(backend, [rosa, ana], code)
  // `any` lets the test read and write the fighters' fields freely.
  const [own, rival] = fightersIn(backend, code, rosa, ana) as [any, any]
  expect(rival.character_id).toBe('pulse_gunner')

  // Keeps the number from the start, as `own` itself changes while the match runs.
  const { x } = own
  // The page may hear the key only when it repeats.
  await playUntil(backend.world, async () => {
    // Pressing again without letting go counts as a repeat of a held key, so each attempt gives
    // the page another chance to hear it.
    await rosa.page.keyboard.down('d')
    return own.x > x + 2
  })
  await rosa.page.keyboard.up('d')

  // The duel ends with the third kill.
  for (let kills = 1; kills <= 3; kills++) {
    await playUntil(backend.world, async () => {
      await rosa.page.keyboard.down(' ')
      // Puts the living rival one step to the right again at each attempt, so that she can't get
      // out of the line of fire. While she is out, the loop just lets time pass until she is back.
      if (rival.alive) Object.assign(rival, { x: own.x + 1, y: own.y })
      return own.kills === kills
    })
  }
  await expect(rosa.page.getByText('VICTORIA')).toBeVisible()
  await expect(ana.page.getByText('DERROTA')).toBeVisible()
  await expect(ana.page.getByText('Ganador: rosa')).toBeVisible()

  // One player's press brings both back into the same room, where they must mark themselves ready
  // again.
  await button(ana.page, 'Revancha').click()
  for (const { page } of [rosa, ana]) await expect(page).toHaveURL(`/moba/room/${code}`)
  await begin(backend, [rosa, ana], code)
  // The space bar has been held down since the first match and would go on shooting.
  await rosa.page.keyboard.up(' ')
  await ana.loseSignal()
  // The back end must have noticed the loss before the clock leaps. Otherwise the minute would
  // pass with her still counted as present.
  await ana.isIn(code, false)
  backend.world.clock.pass(61_000)
  // In a leap of a minute she also counts as absent, and gets a message titled "Victoria en …".
  await expect(rosa.page.getByText('VICTORIA', { exact: true })).toBeVisible()
  await ana.comeBack()
  await expect(ana.page.getByText('Ganador: rosa')).toBeVisible()
  const [message] = backend.world.inboxMessages
  expect(message).toMatchObject({ user_id: ana.id, title: /por ausencia/ })
  // With the match lost by absence, this press leads nowhere. The button being enabled again shows
  // that the attempt is over, and only then does the unchanged address mean something.
  await button(rosa.page, 'Revancha').click()
  await expect(button(rosa.page, 'Revancha')).toBeEnabled()
  await expect(rosa.page).toHaveURL(`/moba/play/${code}`)
})

/** Touches the screen at several points at once, which Playwright itself can't. */
const touch = (devtools: CDPSession, ...points: { x: number; y: number }[]) =>
  devtools.send('Input.dispatchTouchEvent', {
    type: points.length > 0 ? 'touchStart' : 'touchEnd',
    touchPoints: points.map((point, id) => ({ ...point, id })),
  })

test('two thumbs move and shoot at once; ten seconds without signal cost neither place nor match', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  await rosa.page.setViewportSize({ width: 740, height: 360 })
  const code = await meet([rosa, ana])
  await begin(backend, [rosa, ana], code)
  const [own, rival] = fightersIn(backend, code, rosa, ana) as [any, any]
  // Gives the centre of a control in the coordinates of the visible page, which touches use as
  // well.
  const middleOf = async (label: string) => {
    const { x, y, width, height } = (await rosa.page.getByLabel(label).boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }
  // The thumb lands beside the ring and still moves the fighter.
  const [stick, shoot] = [{ x: 230, y: 250 }, await middleOf('Disparar')]
  // A session of this kind exists in Chromium alone.
  const devtools = await rosa.page.context().newCDPSession(rosa.page)
  // The order gives the fingers their numbers: 0 for the stick and 1 for the shot.
  await touch(devtools, stick, shoot)
  // Names both fingers again with the same numbers: the first moves 50 pixels to the right, the
  // second stays where it is. Moving and shooting thus happen in one gesture.
  await devtools.send('Input.dispatchTouchEvent', {
    type: 'touchMove',
    touchPoints: [
      { x: stick.x + 50, y: stick.y, id: 0 },
      { ...shoot, id: 1 },
    ],
  })
  const { x } = own
  // Both must hold at the same time: she has moved, and the rival is hurt. The rival is moved
  // along at each attempt, as the shooter walks on.
  await playUntil(backend.world, () => {
    Object.assign(rival, { x: own.x + 1, y: own.y })
    return own.x > x + 1 && rival.hp < rival.maxHp
  })
  // Without points this lifts both fingers.
  await touch(devtools)
  // The match stands still here, which looks like a dead connection.
  await expect(rosa.page.getByText('Reconectando...')).toBeVisible()

  await rosa.loseSignal()
  await rosa.isIn(code, false)
  await expect(rosa.page.getByText('Reconectando...')).toBeVisible()
  // Copies the two numbers, since `own` would change along with the match and always equal itself.
  const place = { x: own.x, y: own.y }
  // Takes the rival away from her side before ten seconds of the match go by.
  Object.assign(rival, { x: 25, y: 16 })
  // Well below the 61 seconds after which other tests find the place lost.
  backend.world.clock.pass(10_000)
  await rosa.comeBack()
  await rosa.isIn(code)
  expect({ x: own.x, y: own.y }).toEqual(place)
  await expect(rosa.page.getByLabel('Mover')).toBeVisible()
  await expect(rosa.page).toHaveURL(`/moba/play/${code}`)
})

test('a room for a stake: each pays once at the start, and the pot arrives once', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  await button(rosa.page, 'Crear Sala').click()
  await rosa.page.getByText('Apuesta Fuegos').click()
  await rosa.page.getByLabel('Apuesta por jugador').fill('20')
  // The room is made but the host's page doesn't hear of it. It must still get there after a
  // single press.
  backend.failNext({ call: 'POST /api/moba/rooms', losesAnswer: true })
  await button(rosa.page, 'Crear').click()
  const code = await codeOf(rosa, 'room')

  await ana.page.getByPlaceholder('Codigo de sala').fill(code)
  await button(ana.page, 'Unirse').click()
  await codeOf(ana, 'room')
  // Nobody is ready yet, so the host can't start.
  await expect(button(rosa.page, 'Iniciar')).toBeDisabled()
  await rosa.page.setViewportSize({ width: 740, height: 360 })
  for (const name of ['Marcar Listo', 'Iniciar']) {
    // On a phone held sideways both buttons must be in view completely, not just by an edge.
    await expect(button(rosa.page, name)).toBeInViewport({ ratio: 1 })
  }
  // Her first press gets lost with the connection, and is sent again.
  await ana.page.route('**/ready', () => backend.dropConnections(ana.id), { times: 1 })
  await begin(backend, [rosa, ana], code)

  // Going back leads from the match to the room's page, whose link then leads to the lobby. The
  // match goes on meanwhile.
  await rosa.page.goBack()
  await rosa.page.getByRole('link', { name: 'Salir al Lobby' }).click()
  await expect(rosa.page.getByText('La partida sigue sin ti')).toBeVisible()
  await button(rosa.page, 'Abandonar y buscar nueva').click()
  // Giving up costs the stake, so the page asks first. The answer here is to stay, and the way
  // back into the match must still be open.
  await expect(rosa.page.getByText('pierdes tu apuesta de 20 🔥')).toBeVisible()
  await button(rosa.page, 'Seguir en la sala').click()
  await rosa.page.getByRole('link', { name: 'Ir a la sala' }).click()
  await expect(rosa.page.locator('canvas')).toBeVisible()
  await rosa.page.goBack()
  await rosa.page.getByRole('link', { name: 'Salir al Lobby' }).click()
  await expect(rosa.page.getByText('La partida sigue sin ti')).toBeInViewport()
  // The back end must know that she is out before the match is ended, since this is about a player
  // who was away at the end.
  await rosa.isIn(code, false)
  const [rival] = fightersIn(backend, code, ana) as [any]
  // Three kills win, so the next 100 ms of game time end the match in favour of the one who is
  // still playing.
  rival.kills = 3
  backend.world.clock.pass(100)
  // The gain is shown without the own stake: of the pot of 40, 20 were hers. Her history below has
  // both steps, -20 and +40.
  await expect(ana.page.getByText('Ganaste 20 🔥')).toBeVisible()
  await rosa.page.getByRole('link', { name: 'Ver el resultado' }).click({ timeout: 15_000 })
  await expect(rosa.page.getByText('Perdiste 20 🔥')).toBeVisible()
  expect(ana.history()).toEqual([
    ['game_bet', -20],
    ['game_win', 40],
  ])
  // One single payment, although she left and came back in between.
  expect(rosa.history()).toEqual([['game_bet', -20]])

  await rosa.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(rosa.page).toHaveURL(LOBBY)
  // Back does not lead into the match that is over.
  await rosa.page.goBack()
  await expect(rosa.page).toHaveURL(LOBBY)
})

test('a player who stays in the lobby too long reads that the place in the match is lost', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  const code = await meet([rosa, ana])
  await begin(backend, [rosa, ana], code)
  await rosa.page.goBack()
  // The lobby's question for a running match stays without an answer. The notice must appear all
  // the same, from what the page already knows.
  backend.failNext({ call: 'GET /api/rooms/active', neverArrives: true })
  await rosa.page.getByRole('link', { name: 'Salir al Lobby' }).click()
  await expect(rosa.page.getByText('La partida sigue sin ti')).toBeVisible()
  // The 61 seconds must count as absence, so she has to be out before they pass.
  await rosa.isIn(code, false)
  backend.world.clock.pass(61_000)
  await expect(rosa.page.getByText('Perdiste tu lugar en la partida')).toBeInViewport()
  await rosa.page.getByRole('link', { name: 'Ver la partida' }).click()
  await expect(rosa.page.getByText('Ya no estabas en la partida')).toBeVisible()
})

test('a refused search leads into the room that it names, even if no list has that room', async ({
  player,
}) => {
  const { page } = await player('rosa')
  const refusal = { success: false, message: 'Ya estás en una sala', roomCode: '731902' }
  // The refusal is given right in the browser, so the back end never sees the request. The link to
  // the room can thus come only from the `roomCode` in the answer.
  await page.route('**/matchmaking/join', (call) => call.fulfill({ json: refusal }))
  await page.goto(LOBBY)
  await button(page, /^1v1/).click()
  await expect(button(page, 'Abandonar y buscar nueva')).toBeVisible()
  await page.getByRole('link', { name: 'Ir a la sala' }).click()
  await expect(page).toHaveURL('/moba/room/731902')
})

test('a player who refuses an offer is out, and the other one searches on and meets a bot', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  // A low window, so that the list of rooms has to be scrolled.
  await rosa.page.setViewportSize({ width: 390, height: 500 })
  await button(rosa.page, /^1v1/).click()
  // The offer comes into view although the list of rooms is scrolled down.
  await rosa.page.getByText('Sala 731902').scrollIntoViewIfNeeded()
  await button(ana.page, /^1v1/).click()
  await expect(rosa.page.getByText('Partida encontrada!')).toBeInViewport()
  await button(rosa.page, 'Aceptar').click()
  // One player's consent is shown to the other before she decides.
  await expect(ana.page.getByText('1/2 jugadores listos')).toBeVisible()
  await button(ana.page, 'Rechazar').click()
  await expect(rosa.page.getByText('Un rival no aceptó la partida.')).toBeVisible()
  // The one who refused sees the button for a new search, so she is no longer in the queue.
  await expect(button(ana.page, /^1v1/)).toBeVisible()
  // The other player presses nothing: she is still searching, and after 8 seconds without another
  // person the next offer brings a bot.
  backend.world.clock.pass(8000)
  await button(rosa.page, 'Aceptar').click()
  await codeOf(rosa, 'room')
  await expect(rosa.page.getByText('Bot 0')).toBeVisible()
})

/** The text of the next browser dialog, which the `player` fixture closes. */
const nextWords = async ({ page }: Player) => (await page.waitForEvent('dialog')).message()

test('a player who cannot pay the stake is told so, and so is the host', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  const code = await openForStake(rosa, ana)
  await becomeReady([rosa, ana], code)
  // The money goes only after both are ready, so it is the start itself that has to find it
  // missing.
  backend.world.users.find(({ id }) => id === ana.id)!.fires_balance = 5
  // Listens before the press, because a dialog that opens earlier would be missed. The promise is
  // awaited further down.
  const words = Promise.all([nextWords(rosa), nextWords(ana)])
  await button(rosa.page, 'Iniciar').click()
  // The order is that of the two calls above, host first, whichever dialog came first. The host
  // reads who can't pay, the guest is addressed herself.
  expect(await words).toEqual([
    'admin no tiene saldo para la apuesta',
    'No tienes saldo para la apuesta',
  ])
  // The host could have paid, but nothing may be taken from her when the start fails.
  expect(rosa.history()).toEqual([])
})

test('with the phone away, a host is called when a guest is ready, and a guest when the match starts', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  // Looks through all messages sent so far and compares just the given fields, repeatedly, as a
  // message may take a moment.
  const expectCall = (call: Record<string, string>) =>
    expect.poll(() => backend.world.pushes).toContainEqual(expect.objectContaining(call))
  const code = await openForStake(rosa, ana)
  await becomeReady([rosa], code)
  // The host marks herself ready while she still has the page in view. The guest does so
  // afterwards, so that this news finds the host away.
  await putAway(rosa.page)
  await becomeReady([ana], code)
  await expectCall({ user_id: rosa.id, url: `/moba/room/${code}` })
  await putAway(ana.page)
  await button(rosa.page, 'Iniciar').click()
  // This link leads straight into the match, the earlier one to the room.
  await expectCall({ user_id: ana.id, url: `/moba/play/${code}` })
})

test('a player whose rival has left a found match is told so, even with the phone away', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  const code = await meet([rosa, ana])
  // Both must have arrived, so that the exit is from the room and not from the search.
  for (const one of [rosa, ana]) await one.isIn(code)
  const heard: string[] = []
  // Collects what is said to the one who leaves; at the end this must be nothing.
  ana.page.on('dialog', (message) => heard.push(message.message()))
  await putAway(rosa.page)
  await button(ana.page, 'Salir').click()
  const call = { user_id: rosa.id, body: expect.stringContaining('Tu rival ya salió de la sala') }
  await expect.poll(() => backend.world.pushes.at(-1)).toMatchObject(call)
  // Starts listening before the page is shown again, as the message comes in answer to that.
  const words = nextWords(rosa)
  // First the state, then the event: `comeBackTo` alone would tell of a return while the page
  // still counts as hidden.
  await putAway(rosa.page, false)
  await comeBackTo(rosa.page)
  expect(await words).toBe('Tu rival ya salió de la sala')
  for (const { page } of [rosa, ana]) await expect(page).toHaveURL(LOBBY)
  expect(heard).toEqual([])
})

test('a guest who presses "Salir" just as the host starts is out, and nobody has paid', async ({
  player,
  backend,
}) => {
  const [rosa, ana] = [await player('rosa', LOBBY), await player('admin', LOBBY)]
  const code = await openForStake(rosa, ana)
  await becomeReady([rosa, ana], code)
  // The host's page must have heard that the guest is ready, as the start is pressed later from
  // inside the handler.
  await expect(button(rosa.page, 'Iniciar')).toBeEnabled()
  const balances = [rosa.balance('fires'), ana.balance('fires')]
  // The guest's leaving arrives just after the match has begun.
  await ana.page.route('**/api/moba/rooms/*/leave', async (route) => {
    // The guest's request is held here until the host has started and reached the match. Only then
    // does it go on, so the two always cross in the same order.
    await button(rosa.page, 'Iniciar').click()
    await codeOf(rosa, 'play')
    await route.continue()
  })
  await button(ana.page, 'Salir').click()
  await expect(ana.page).toHaveURL(LOBBY)
  // The host is brought back from the match into the room, where she is now alone.
  await codeOf(rosa, 'room')
  expect(roomIn(backend, code).player_ids).toEqual([rosa.id])
  // The same balances as before the start: no stake may remain taken for a match that did not
  // happen.
  expect([rosa.balance('fires'), ana.balance('fires')]).toEqual(balances)
})

test('a guest in a room whose host is away can start the game', async ({ player, backend }) => {
  // The host of this room has left the page.
  const { page, isIn } = await player('rosa', '/moba/room/731902')
  await isIn('731902')
  await button(page, 'Marcar Listo').click()
  // As long as the host may still come back, a guest is not offered the start. After 30 seconds of
  // game time the button appears.
  await expect(button(page, 'Iniciar')).toBeHidden()
  backend.world.clock.pass(30_000)
  await button(page, 'Iniciar').click()
  await expect(page).toHaveURL('/moba/play/731902')
})

test('a search on the screen is always one in the queue, despite late answers and other tabs', async ({
  player,
  backend,
}) => {
  const { id, page } = await player('rosa', LOBBY)
  const isSearching = page.getByText('Buscando partida 3v3...')
  // The queue as the back end sees it, to compare with what the screen claims.
  const queued = () => backend.world.arenaQueue.map(({ user_id }) => user_id)
  let letLeave = () => {}
  // Hands out the promise's `resolve`, so that the test decides when the held request may go on.
  const isLate = new Promise<void>((resolve) => (letLeave = resolve))
  // Holds back the first request to leave; `times: 1` lets later ones pass, such as the one from
  // the other tab.
  await page.route('**/matchmaking/leave', (call) => isLate.then(() => call.continue()), {
    times: 1,
  })
  await button(page, /^1v1/).click()
  await expect.poll(queued).toEqual([id])
  await page.waitForTimeout(700)
  await button(page, 'Cancelar busqueda').click()
  await button(page, /^3v3/).click()
  // The old request to leave now arrives after the new search was pressed, and must not take that
  // one out of the queue.
  letLeave()
  // The queue may be empty for a moment between the two searches, hence the `?.`.
  await expect.poll(() => backend.world.arenaQueue[0]?.mode).toBe('3v3')
  await expect(isSearching).toBeVisible()

  // A page of the same context shares its stored sign-in, so this is the same person in a second
  // tab.
  const otherTab = await page.context().newPage()
  await otherTab.goto(LOBBY)
  await expect(otherTab.getByText('Buscando partida 3v3...')).toBeVisible()
  await otherTab.waitForTimeout(700)
  await button(otherTab, 'Cancelar busqueda').click()
  // The first tab must learn of the cancelling without any action in it, or it would show a search
  // that the queue no longer has.
  await expect(isSearching).toBeHidden()
  expect(queued()).toEqual([])
})
