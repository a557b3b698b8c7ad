import { withoutTags } from '@/documents/triggers'
import { parseModifierColorFromName } from '@/store/products/colorNames'

/** An option's name without its "#" tags, behind a dot of the colour that it names. */
export function OptionName({ name }: { name: string }) {
  const { color } = parseModifierColorFromName(name)
  return (
    <span>
      {color && (
        <span
          aria-hidden
          className="mr-1.5 inline-block size-[0.9em] rounded-full border border-line align-[-0.1em]"
          style={{ background: color }}
        />
      )}
      {withoutTags(name)}
    </span>
  )
}
