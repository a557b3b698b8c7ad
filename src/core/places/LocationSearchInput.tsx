import { useEffect, useState } from 'react'
import { LateSuggestField } from '@/core/screens/LateSuggestField'
import { FEWEST_CHARACTERS, type LocationSearchResult, searchDirectory } from './placeSearch'

export interface LocationSelection extends Omit<
  LocationSearchResult,
  'location_id' | 'location_name'
> {
  id: LocationSearchResult['location_id']
  name: string
}

/** A field for a place in Venezuela, with suggestions while typing. */
export function LocationSearchInput({
  onLocationSelect,
  onTextChange,
  defaultValue = '',
  label = 'Ubicación / Dirección',
  placeholder = 'Ej. La Cubana, Petare, Caracas...',
}: {
  onLocationSelect?: (location: LocationSelection) => void
  /** Gets the typed text, for a form that also accepts a place without a suggestion. */
  onTextChange?: (text: string) => void
  /** A new value replaces what the field shows. */
  defaultValue?: string
  label?: string
  placeholder?: string
}) {
  const [text, setText] = useState(defaultValue)
  /**
   * Only typed text is looked up: suggestions for a value that the form sets would cover the form.
   */
  const [query, setQuery] = useState('')
  const [places, setPlaces] = useState<LocationSearchResult[]>([])
  const [isOpen, setIsOpen] = useState(false)
  const [isLoading, setIsLoading] = useState(false)
  const [knownDefault, setKnownDefault] = useState(defaultValue)

  const edit = (value: string) => {
    setText(value)
    setQuery(value)
    onTextChange?.(value)
    if (value.length < FEWEST_CHARACTERS) setPlaces([])
  }
  if (defaultValue !== knownDefault) {
    setKnownDefault(defaultValue)
    if (defaultValue) setText(defaultValue)
  }

  useEffect(
    () =>
      searchDirectory(query, {
        onFound: (found) => {
          setPlaces(found)
          setIsOpen(true)
        },
        onLoading: setIsLoading,
      }),
    [query],
  )

  const choose = ({ location_id, location_name, ...place }: LocationSearchResult) => {
    setText(location_name)
    setQuery('')
    setPlaces([])
    onLocationSelect?.({ id: location_id, name: location_name, ...place })
  }

  return (
    <LateSuggestField
      {...{ label, placeholder, isOpen, isLoading }}
      value={text}
      onChange={edit}
      suggestions={places}
      keyOf={({ location_id }) => location_id}
      renderSuggestion={({ location_name, parish, municipality, city, state }) => (
        <>
          <span className="block font-bold">{location_name}</span>
          <span className="block text-note text-soft">
            {[parish, municipality, city, state].filter(Boolean).join(', ')}
          </span>
        </>
      )}
      onChoose={choose}
      onOpenChange={setIsOpen}
    />
  )
}
