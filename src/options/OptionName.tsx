import { parseModifierColorFromName } from '@/store/products/colorNames'
import type { ProductModifier } from '@/store/records'
import { optionText } from './optionText'

/** An option's name without its "#" tags, after a dot in its colour. */
export function OptionName({ option }: { option: ProductModifier }) {
  const { color } = parseModifierColorFromName(option.name)
  return (
    <span>
      {color && (
        <span
          aria-hidden
          className="mr-1.5 inline-block size-[0.9em] rounded-full border border-line align-[-0.1em]"
          style={{ background: color }}
        />
      )}
      {optionText(option)}
    </span>
  )
}
