import { type CaidaCard, cardName, RANKS, SUITS } from '@/games/tables/caidaRecords'
import { type Chance, shuffled } from '../../server/chance.ts'

const POINTS_TO_WIN = 24
const EMPTIED_TABLE_POINTS = 4
const TABLE_SIZE = 4
const HAND_SIZE = 3
const DECK = SUITS.flatMap((suit) => RANKS.map((rank): CaidaCard => ({ suit, rank })))

export interface Player {
  id: string
  name: string
  hand: CaidaCard[]
  score: number
  /** How many cards of this deck they have taken. */
  taken: number
}

export interface Match {
  /** In the order of turns. */
  players: Player[]
  turn: number
  table: CaidaCard[]
  deck: CaidaCard[]
  /** The card that the last player has left on the table. */
  justPlayed?: CaidaCard
  lastTaker?: Player
  /** The best pair of this deal. Its points are added after the hand, as they would give the pair away. */
  ronda?: { player: Player; rank: number }
  winner?: Player
}

/** The points for a caída or a ronda of this rank. */
const pointsOf = (rank: number) => (rank < 10 ? 1 : rank - 8)

export const isSameCard = (one: CaidaCard, other?: Partial<CaidaCard>) =>
  one.suit === other?.suit && one.rank === other.rank

export const lowestCard = ({ hand }: Player) => hand.toSorted((a, b) => a.rank - b.rank)[0]!

export function newMatch(seats: { id: string; name: string }[], chance: Chance): Match {
  const players = seats.map((seat) => ({ ...seat, hand: [], score: 0, taken: 0 }))
  const match: Match = { players, turn: 0, table: [], deck: [] }
  openDeck(match, chance)
  return match
}

/** Plays a card of the player whose turn it is, and describes the result. */
export function playCard(match: Match, card: CaidaCard, chance: Chance): string {
  const player = match.players[match.turn]!
  player.hand = player.hand.filter((held) => held !== card)
  match.turn = (match.turn + 1) % match.players.length
  const news = lay(match, player, card)

  if (!leaderAtGoal(match) && match.players.every(({ hand }) => hand.length === 0)) {
    news.push(...countRonda(match))
    if (match.deck.length === 0 && !leaderAtGoal(match)) news.push(...countCards(match))
    if (!leaderAtGoal(match)) dealOn(match, chance)
  }
  match.winner = leaderAtGoal(match)
  return news.join(' ')
}

function lay(match: Match, player: Player, card: CaidaCard): string[] {
  const run = runFrom(card.rank, match.table)
  const isCaida = match.justPlayed?.rank === card.rank
  match.justPlayed = run.length === 0 ? card : undefined
  if (run.length === 0) {
    match.table.push(card)
    return []
  }
  match.table = match.table.filter((lying) => !run.includes(lying))
  match.lastTaker = player
  player.taken += run.length + 1
  const news = [
    isCaida
      ? score(player, pointsOf(card.rank), `¡Caída de ${player.name} con el ${cardName(card)}!`)
      : `${player.name} recoge con el ${cardName(card)}.`,
  ]
  if (match.table.length === 0) news.push(score(player, EMPTIED_TABLE_POINTS, '¡Mesa limpia!'))
  return news
}

/** The card of this rank and those that follow it without a gap. */
function runFrom(rank: number | undefined, table: CaidaCard[]): CaidaCard[] {
  const card = table.find((lying) => lying.rank === rank)
  return card ? [card, ...runFrom(RANKS[RANKS.indexOf(card.rank) + 1], table)] : []
}

function score(player: Player, points: number, reason: string): string {
  player.score += points
  return `${reason} +${points}`
}

function countRonda({ ronda }: Match): string[] {
  return ronda ? [score(ronda.player, pointsOf(ronda.rank), `¡Ronda de ${ronda.player.name}!`)] : []
}

function countCards(match: Match): string[] {
  if (match.lastTaker) match.lastTaker.taken += match.table.length
  match.table = []
  const share = Math.floor(DECK.length / match.players.length)
  return match.players
    .filter(({ taken }) => taken > share)
    .map((one) => score(one, one.taken - share, `${one.name} juntó ${one.taken} cartas:`))
}

/** The winner, if there is one. Two players at the goal with equal points play on. */
function leaderAtGoal({ players }: Match): Player | undefined {
  const [first, second] = players.toSorted((a, b) => b.score - a.score) as [Player, Player]
  return first.score >= POINTS_TO_WIN && first.score > second.score ? first : undefined
}

function dealOn(match: Match, chance: Chance): void {
  if (match.deck.length > 0) return dealHands(match)
  // The last player to act has an advantage, so that place moves on with each deck.
  match.turn = (match.turn + 1) % match.players.length
  openDeck(match, chance)
}

function openDeck(match: Match, chance: Chance): void {
  const cards = shuffled(DECK, chance)
  const isFirstOfRank = (card: CaidaCard) => cards.find(({ rank }) => rank === card.rank) === card
  match.table = cards.filter(isFirstOfRank).slice(0, TABLE_SIZE)
  // Shuffled again, or the first hand would get all cards that were left out above.
  match.deck = shuffled(
    cards.filter((card) => !match.table.includes(card)),
    chance,
  )
  match.justPlayed = match.lastTaker = undefined
  for (const player of match.players) player.taken = 0
  dealHands(match)
}

function dealHands(match: Match): void {
  const { players, turn, deck } = match
  match.ronda = undefined
  // Of two equal pairs, the earlier player's counts.
  for (const player of [...players.slice(turn), ...players.slice(0, turn)]) {
    player.hand = deck.splice(0, HAND_SIZE)
    const ranks = player.hand.map(({ rank }) => rank)
    const rank = ranks.find((one, place) => ranks.indexOf(one) !== place) ?? 0
    if (rank > (match.ronda?.rank ?? 0)) match.ronda = { player, rank }
  }
}
