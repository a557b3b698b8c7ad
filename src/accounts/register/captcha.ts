export interface Sum {
  first: number
  operator: '+' | '-' | '*'
  second: number
}

/** A small sum that is easily solved. Differences are never below 0. */
export function newSum(random = Math.random): Sum {
  const whole = (from: number, to: number) => from + Math.floor(random() * (to - from + 1))
  const operator = (['+', '-', '*'] as const)[whole(0, 2)]!
  if (operator === '+') return { first: whole(1, 20), operator, second: whole(1, 20) }
  if (operator === '*') return { first: whole(1, 10), operator, second: whole(1, 10) }
  const first = whole(10, 29)
  return { first, operator, second: whole(1, first) }
}

/** Only the whole number at the start counts: "12,0" is 12. */
export function isSolvedBy(answer: string, { first, operator, second }: Sum): boolean {
  const results = { '+': first + second, '-': first - second, '*': first * second }
  return Number.parseInt(answer, 10) === results[operator]
}
