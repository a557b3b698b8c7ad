/*
 * Draws form fields from a list of box descriptions. The texts stay with the caller: `Boxes` looks
 * up a value by the key of its box, with an empty string for a missing or null one, and typing
 * goes back through `onType` with that same key.
 */
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import type { Box } from './questions'

export type Texts = Partial<Record<string, string | null>>

interface Typing {
  isLabelHidden?: boolean
  onType: (key: string, text: string) => void
}

const SPANS = { short: '', usual: 'col-span-2 @md:col-span-1', full: 'col-span-2' }

/** The boxes of one record, for a grid of two columns. */
export const Boxes = ({ boxes, texts, ...typing }: Typing & { boxes: Box[]; texts?: Texts }) =>
  boxes.map((box) => <OneBox key={box.key} box={box} value={texts?.[box.key] ?? ''} {...typing} />)

function OneBox({ box, value, isLabelHidden, onType }: Typing & { box: Box; value: string }) {
  const { key, label, placeholder, type, autoComplete, rows, options, width = 'usual' } = box
  const field = {
    label,
    isLabelHidden,
    placeholder,
    value,
    className: SPANS[width],
    onChange: (text: string) => onType(key, text),
  }
  // The order decides: a box with both options and rows becomes a select. One with neither is a
  // single-line field.
  if (options) return <SelectField {...field} options={options} />
  if (rows) return <TextArea {...field} rows={rows} />
  return <TextField {...field} type={type ?? 'text'} autoComplete={autoComplete ?? 'off'} />
}
