/*
 * Lets the user choose the colours, font, text size and paper of a CV. The panel holds no state:
 * `choice` builds the value, options and change handler of a control from one key of the style,
 * and a change goes up as a whole new style. The stored value is the option's `value` itself, so
 * the lists below define what gets saved, and the labels are only for display.
 */
import { Check } from 'lucide-react'
import { Card } from '@/ui/Card'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { type Option, SelectField } from '@/ui/fields/SelectField'
import { unseenField } from '@/ui/fields/unseenField'
import type { CvStyleConfig } from '../cvRecords'

/** Colours for paper, dark enough for text on white and for white text on them. */
const MAIN_COLOURS = [
  { value: '#2c3e50', label: 'Pizarra' },
  { value: '#111111', label: 'Negro' },
  { value: '#1e3a8a', label: 'Azul marino' },
  { value: '#14532d', label: 'Verde bosque' },
  { value: '#7f1d1d', label: 'Vinotinto' },
]
const DETAIL_COLOURS = [
  { value: '#3498db', label: 'Azul' },
  { value: '#6b7280', label: 'Gris' },
  { value: '#0d9488', label: 'Turquesa' },
  { value: '#c2410c', label: 'Terracota' },
  { value: '#7c3aed', label: 'Violeta' },
]
/**
 * Values are compared as whole strings: a stored 'Arial' doesn't match 'Arial, sans-serif' and
 * would appear as an extra option.
 */
const FONTS = [
  { value: 'Arial, sans-serif', label: 'Arial' },
  { value: "'Times New Roman', serif", label: 'Times New Roman' },
  { value: "'Courier New', monospace", label: 'Courier New' },
]
const SIZES = [
  { value: '10pt', label: '10 pt' },
  { value: '11pt', label: '11 pt' },
  { value: '12pt', label: '12 pt' },
]
const FORMATS = [
  { value: 'letter', label: 'Carta' },
  { value: 'a4', label: 'A4' },
]

export function CvStylePanel({
  styleConfig,
  onChange,
}: {
  styleConfig: CvStyleConfig
  onChange: (style: CvStyleConfig) => void
}) {
  // `key` has to name the setting that the offered list belongs to, as the types accept any
  // pairing of the two.
  const choice = (key: keyof CvStyleConfig, offered: Option[]) => {
    const value = styleConfig[key]
    // A stored style may hold a value that isn't on offer here.
    const isOffered = offered.some((option) => option.value === value)
    // A value that isn't offered is added at the end with itself as label, so the control still
    // shows a selection. A stored size of '13pt' gives four choices, the last being '13pt'. It
    // disappears from the list once another size is chosen.
    return {
      value,
      options: isOffered ? offered : [...offered, { value, label: value }],
      // Sends the other settings along, because the receiver replaces the style as a whole.
      onChange: (next: string) => onChange({ ...styleConfig, [key]: next }),
    }
  }
  return (
    <Card className="grid grid-cols-1 gap-4">
      <h2 className="text-section">Personalizar estilo</h2>
      <Colours label="Color principal" {...choice('primaryColor', MAIN_COLOURS)} />
      <Colours label="Color de los detalles" {...choice('secondaryColor', DETAIL_COLOURS)} />
      <SelectField label="Tipo de letra" {...choice('fontFamily', FONTS)} />
      <SegmentedChoice label="Tamaño de letra" {...choice('fontSize', SIZES)} />
      <SegmentedChoice label="Hoja" {...choice('pageFormat', FORMATS)} />
    </Card>
  )
}

/**
 * Radio buttons behind coloured circles. The label also serves as the `name` that groups them, so
 * two sets on one page need different labels, or the browser would treat them as one group.
 */
const Colours = (choice: {
  label: string
  options: Option[]
  value: string
  onChange: (value: string) => void
}) => (
  <fieldset className="flex flex-wrap gap-2">
    <legend className="mb-1.5 text-note font-medium text-soft">{choice.label}</legend>
    {choice.options.map(({ value, label }) => (
      <label
        key={value}
        title={label}
        style={{ backgroundColor: value }}
        className="relative grid size-11 place-items-center rounded-full border border-faint text-white outline-offset-2 outline-accent has-focus-visible:outline-2"
      >
        <input
          className={unseenField}
          type="radio"
          name={choice.label}
          aria-label={label}
          checked={value === choice.value}
          onChange={() => choice.onChange(value)}
        />
        {value === choice.value && <Check className="size-5" strokeWidth={3} />}
      </label>
    ))}
  </fieldset>
)
