/*
 * Lets the user set the period by typing days or by pressing a preset. The range itself belongs to
 * the parent and both ways report it through `onChange`; the only state here is a count of
 * presses.
 */
import { useState } from 'react'
import { DayFields } from '@/core/dates/DayFields'
import type { DayRange } from '@/core/dates/dayRange'
import { Button } from '@/ui/Button'
import { type Preset, presetRange, PRESETS } from './period'

export function PeriodBar({
  value,
  onChange,
}: {
  value: DayRange
  onChange: (period: DayRange) => void
}) {
  // The key changes with each preset, as the fields otherwise keep what was typed.
  const [presses, setPresses] = useState(0)
  // Typing doesn't pass through here, so the fields are not remounted under the user's hands. The
  // count and not the preset is the key, so pressing the same preset twice also resets the fields.
  const choose = (preset: Preset) => {
    onChange(presetRange(preset))
    setPresses(presses + 1)
  }
  return (
    <div className="grid items-start gap-x-4 gap-y-2 @3xl:grid-cols-[22rem_1fr]">
      <DayFields key={presses} between="a" value={value} onChange={onChange} />
      <div className="flex flex-wrap gap-1.5 py-1.5">
        {Object.entries(PRESETS).map(([preset, label]) => (
          <Button
            key={preset}
            look="quiet"
            size="small"
            className="@max-md:grow @max-md:px-2"
            onClick={() => choose(preset as Preset)}
          >
            {label}
          </Button>
        ))}
      </div>
    </div>
  )
}
