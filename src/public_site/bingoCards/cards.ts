export const MOST_CARDS = 120
const RETRIES = 100

export interface PrintableBingoCard {
  /** Five rows, each in the order B, I, N, G, O. */
  grid: { value: number | 'FREE'; free: boolean }[][]
  allNumbers: number[]
  /** The card's number in its batch, from 1. */
  index: number
}
type Card = Omit<PrintableBingoCard, 'index'>

/** The number of cards that was typed, limited to what can be made. */
export const cardCountOf = (text: string): number =>
  Math.min(MOST_CARDS, Math.max(1, Number.parseInt(text, 10) || 1))

/** Five of the column's fifteen numbers, ascending. */
function drawColumn(column: number): number[] {
  const left = Array.from({ length: 15 }, (_, place) => column * 15 + place + 1)
  const draw = () => left.splice(Math.floor(Math.random() * left.length), 1)[0]!
  return Array.from({ length: 5 }, draw).toSorted((a, b) => a - b)
}

export function generateBingo75Card(): Card {
  const columns = [0, 1, 2, 3, 4].map(drawColumn)
  const grid = [0, 1, 2, 3, 4].map((row) =>
    columns.map((numbers, column) => {
      const free = row === 2 && column === 2
      return { value: free ? ('FREE' as const) : numbers[row]!, free }
    }),
  )
  const allNumbers = grid.flat().flatMap(({ value }) => (value === 'FREE' ? [] : value))
  return { grid, allNumbers }
}

export const bingoCardKey = ({ allNumbers = [] }: Partial<Card>): string =>
  allNumbers.toSorted((a, b) => a - b).join('-')

export function makeBatch(count: number, makeCard = generateBingo75Card): PrintableBingoCard[] {
  const used = new Set<string>()
  return Array.from({ length: count }, (_, place) => {
    let card = makeCard()
    for (let retry = 0; retry < RETRIES && used.has(bingoCardKey(card)); retry++) card = makeCard()
    used.add(bingoCardKey(card))
    return { ...card, index: place + 1 }
  })
}
