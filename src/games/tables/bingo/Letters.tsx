import { cx } from '@/ui/cx'

export const LETTERS = ['B', 'I', 'N', 'G', 'O']
const COLOURS = ['text-accent', 'text-bad', 'text-special', 'text-good', 'text-coin']

/** The letters B, I, N, G and O, as the first row of a grid of five columns. */
export const Letters = () =>
  LETTERS.map((letter, column) => (
    <span key={letter} className={cx('text-center font-extrabold', COLOURS[column])}>
      {letter}
    </span>
  ))
