/*
 * These tests run the battle alone, without a room, a backend or a clock: time is the number of
 * calls to `step`, 60 for a second. In the first ones, small functions play the part of people by
 * turning positions into `Hands`, and whole duels are fought to see whether the characters are
 * balanced. The last two put fighters on chosen spots and check single rules. Nothing in the
 * players here is random, and the duels end at the latest when the battle's 180 s are over.
 */
import { expect, test } from 'vitest'
import { type Battle, type Hands, killsOf, newBattle, step, winnerOf } from './battle.ts'
import { Bots } from './bots.ts'
import { CHARACTERS } from './characters.ts'
import { canSee, distance, nextCellTo, unit } from './field.ts'

const ID = 'newcomer'
const still: Hands = { dx: 0, dy: 0, aiming: { x: 0, y: 0 }, shooting: false, dash: false }

/**
 * The second fighter is marked as a bot, but moves only in tests that let `Bots` or a player
 * function fill in its controls. Otherwise it stands still.
 */
const duel = (own = 'nova_blade', rival = 'pulse_gunner') =>
  newBattle([
    { id: ID, team: 1, slot: 0, username: 'ana', character_id: own, isBot: false },
    { id: 'bot', team: 2, slot: 0, username: 'Bot 0', character_id: rival, isBot: true },
  ])

type Someone = Battle['fighters'][0]

/**
 * Plays like a beginner: looks up three times a second, walks to the rival, and attacks from as
 * near as possible.
 */
function handsOfNewcomer(own: Someone, rival: Someone): Hands {
  const isShooter = own.character_id !== 'nova_blade' && own.character_id !== 'iron_orbit'
  const aiming = { x: rival.x - own.x, y: rival.y - own.y }
  // Being near isn't enough to stop: behind a wall the player walks on, or both could stand there
  // until the time is up.
  const isNear = distance(own, rival) < (isShooter ? 5 : 1.2) && canSee(own, rival)
  const next = nextCellTo(rival, own)
  // The length of this way doesn't matter beyond 1, as the battle limits the pace. `nextCellTo`
  // takes the goal first and the walker second.
  const way = isNear ? { x: 0, y: 0 } : { x: next.x - own.x, y: next.y - own.y }
  return { ...still, dx: way.x, dy: way.y, aiming, shooting: true }
}

const pairIn = ({ fighters }: Battle) => fighters as [Someone, Someone]

const PLAYABLE = CHARACTERS.filter(({ unlocked }) => unlocked).map(({ id }) => id)

test.each(PLAYABLE)('an attentive beginner beats every bot as %s', (own) => {
  for (const rival of PLAYABLE) {
    const battle = duel(own, rival)
    const bots = new Bots()
    const inputs = new Map<string, Hands>()
    // Ends in any case, as `winnerOf` gives a result after 180 s, which is about 10,800 steps.
    for (let count = 0; winnerOf(battle) === undefined; count++) {
      // 60 steps a second and a look in each 20th make three looks a second. In between, the old
      // controls stay in the map and keep working.
      if (count % 20 === 0) inputs.set(ID, handsOfNewcomer(...pairIn(battle)))
      // Before `step`, so that the bot's decision counts in the same step.
      bots.decide(battle, inputs)
      step(battle, inputs)
    }
    expect(winnerOf(battle), `against ${rival}`).toBe(1)
  }
})

/** Plays better: fighters at close range dash in, and shooters step back. */
function handsOfExpert(own: Someone, rival: Someone): Hands {
  const hands = handsOfNewcomer(own, rival)
  // A rival out of sight is infinitely far away, so that nobody dashes at a wall or steps back
  // from one.
  const away = canSee(own, rival) ? distance(own, rival) : Infinity
  if (own.character_id !== 'pulse_gunner') return { ...hands, dash: away > 1.5 && away < 5 }
  return away < 3 ? { ...hands, dx: own.x - rival.x, dy: own.y - rival.y } : hands
}

/** Aims slightly wrong, as people do. */
function missALittle(hands: Hands, count: number): Hands {
  const { x, y } = hands.aiming
  // Up to 0.12 radians, about 7 degrees, to either side. The error follows from the count, so each
  // run of the test is the same.
  const angle = Math.atan2(y, x) + 0.12 * Math.sin(count)
  return { ...hands, aiming: { x: Math.cos(angle), y: Math.sin(angle) } }
}

test.each([
  ['nova_blade', 'iron_orbit'],
  ['nova_blade', 'pulse_gunner'],
  ['pulse_gunner', 'iron_orbit'],
])('equally good players win about equally often with %s and %s', (first, second) => {
  const wins = { [first]: 0, [second]: 0 }
  // The sides change each round and the way of playing every two rounds, so 24 rounds give each of
  // the four combinations six times.
  for (let round = 0; round < 24; round++) {
    const battle = round % 2 ? duel(second, first) : duel(first, second)
    const [own, rival] = pairIn(battle)
    const play = round % 4 < 2 ? handsOfNewcomer : handsOfExpert
    const inputs = new Map<string, Hands>()
    // Each looks up at intervals of their own, which differ in each duel.
    const [ownPause, rivalPause] = [10 + ((round * 7) % 11), 10 + ((round * 3) % 11)]
    for (let count = 0; winnerOf(battle) === undefined; count++) {
      if (count % ownPause === 0) inputs.set(own.id, missALittle(play(own, rival), count))
      if (count % rivalPause === 0) inputs.set(rival.id, missALittle(play(rival, own), count))
      step(battle, inputs)
    }
    // After a draw, `winnerOf` is 0, which is nobody's team, and neither character gets a win.
    const winner = battle.fighters.find(({ team }) => team === winnerOf(battle))
    if (winner) wins[winner.character_id]! += 1
  }
  // At least a third of the rounds for each, with draws counting for neither.
  expect(Math.min(...Object.values(wins)), JSON.stringify(wins)).toBeGreaterThanOrEqual(8)
})

/** Plays with one thumb, which walks and aims with the same stick: so it can't attack standing still. */
function handsOnTouchScreen(battle: Battle): Hands {
  const [own, rival] = battle.fighters as [Battle['fighters'][0], Battle['fighters'][0]]
  // The path from cell to cell is for the long way. Within 3 tiles, the thumb points straight at
  // the rival.
  const goal = distance(own, rival) < 3 ? rival : nextCellTo(rival, own)
  const aiming = unit(goal.x - own.x, goal.y - own.y) ?? own.facing
  return { ...still, dx: aiming.x, dy: aiming.y, aiming, shooting: true }
}

test.each([6, 12, 20])('the first duel can be won by touch, looking up every %i steps', (pause) => {
  // The character that is selected at first, against the bot that a single player meets.
  const battle = duel('nova_blade', 'iron_orbit')
  const bots = new Bots()
  const inputs = new Map<string, Hands>()
  for (let count = 0; winnerOf(battle) === undefined; count++) {
    if (count % pause === 0) inputs.set(ID, handsOnTouchScreen(battle))
    bots.decide(battle, inputs)
    step(battle, inputs)
  }
  expect(winnerOf(battle)).toBe(1)
})

/** Moves the match on while the player holds these controls. */
function hold(battle: Battle, hands: Partial<Hands>, seconds: number) {
  const inputs = new Map([[ID, { ...still, ...hands }]])
  // The margin absorbs rounding: after 15 steps, 0.25 s may leave a tiny remainder, which would
  // otherwise cost one more step.
  for (let left = seconds; left > 0.001; left -= 1 / 60) {
    step(battle, inputs)
    // A tap counts for one step. If it stayed, a held bomb would be thrown again as soon as its
    // wait was over.
    inputs.get(ID)!.tapped = {}
  }
}

test("walking diagonally isn't faster, and walls stop people, shots and blows", () => {
  const battle = duel('pulse_gunner')
  const [own, rival] = battle.fighters as [Battle['fighters'][0], Battle['fighters'][0]]
  const wayOf = (hands: Partial<Hands>) => {
    // Copies the starting point, as `own` is moved in place and would otherwise be compared with
    // itself.
    const from = { ...Object.assign(own, { x: 5, y: 7.5 }) }
    hold(battle, hands, 0.25)
    return distance(from, own)
  }
  const straight = wayOf({ dx: 1 })
  // 1.1 tiles in a quarter of a second, so a pace of 4.4 tiles a second.
  expect(straight).toBeCloseTo(1.1, 1)
  expect(wayOf({ dx: 1, dy: 1 })).toBeCloseTo(straight, 2)
  hold(battle, { dx: -1 }, 3)
  // Three seconds would be enough for 13 tiles, but the wall stops the body, whose radius of 0.3
  // keeps the centre at about 1.3.
  expect(own.x).toBeGreaterThan(1.29)

  // A wall stands between these two; in the next part, none does.
  Object.assign(own, { x: 3.5, y: 4.5 })
  Object.assign(rival, { x: 5.5, y: 4.5 })
  const shoot = { aiming: { x: 1, y: 0 }, shooting: true }
  hold(battle, shoot, 1)
  expect(rival.hp).toBe(rival.maxHp)
  own.y = rival.y = 7.5
  hold(battle, shoot, 1)
  expect(rival.hp).toBeLessThan(rival.maxHp)
})

test('a bomb goes off after 0.6 s, a short tap counts, and fallen fighters return', () => {
  const battle = duel()
  const rival = battle.fighters[1]!
  Object.assign(battle.fighters[0]!, { x: 5, y: 7.5 })
  // 4 tiles away, within the bomb's reach of 6, and with fewer points than its damage of 55.
  Object.assign(rival, { x: 9, y: 7.5, hp: 20 })
  hold(battle, { tapped: { bomb: { x: 9, y: 7.5 } } }, 0.5)
  expect(rival.alive).toBe(true)
  hold(battle, {}, 0.2)
  expect([rival.alive, killsOf(battle, 1)]).toEqual([false, 1])
  // The rival fell at about 0.6 s and returns 3 s later. It is 3.5 s now, and 3.7 after the next
  // call.
  hold(battle, {}, 2.8)
  expect(rival.alive).toBe(false)
  hold(battle, {}, 0.2)
  expect([rival.alive, rival.hp]).toEqual([true, rival.maxHp])
  // One kill is short of the goal of 3, so it is the time limit that ends this match, at 1:0.
  hold(battle, {}, 180)
  expect(winnerOf(battle)).toBe(1)
})
