/*
 * Lets the user set one end of a ride by typing, by a suggestion, by a recent text, or through the
 * dialogs for saved addresses and the map. The place itself lives in the `PlaceState` from the
 * parent; only whether the suggestions are open is kept here. Typing and recalling change the
 * place, `useSuggestions` reads it together with the other end, and the results come back as
 * suggestions, an error or a hint.
 */
import { Bookmark, ChevronDown, MapPin } from 'lucide-react'
import { useState } from 'react'
import { Badge } from '@/ui/Badge'
import { SuggestField } from '@/ui/fields/SuggestField'
import { MARKERS } from '../map/markers'
import { isWebLink } from '../mapLinks'
import { placeCategoryIcon, placeCategoryLabel } from '../places/categories'
import type { PlaceSuggestion } from '../places/geocoders'
import { isBarePair } from '../points'
import { ENDS } from './ends'
import type { PlaceState } from './usePlace'
import { useSuggestions } from './useSuggestions'

/** One line high, with a larger area for a finger. */
const SMALL_ACTION =
  'relative inline-flex items-center gap-1.5 text-note text-soft after:absolute after:inset-x-0 after:-inset-y-2 hover:text-ink [&>svg]:size-4 [&>svg]:shrink-0'

/**
 * Gives the error for a text that can't become a place. A plain name that wasn't found is no
 * error: it gets the milder hint about no results, and only while the ride has no price.
 */
function faultOf({ text, point, isPending }: PlaceState): string | null {
  // A point settles the matter whatever the text looks like, and a pending lookup may still bring
  // one. Without this check, a link would be called wrong while it is being resolved.
  if (point || isPending) return null
  if (isWebLink(text)) return 'No encontramos un lugar en ese enlace. Búscalo o márcalo en el mapa.'
  // Reached only without a point, so a bare pair here is one that gave no position.
  return isBarePair(text) ? 'Esas coordenadas no existen. Revísalas o usa el mapa.' : null
}

/** An end of the ride, and all the ways to say where it is. */
export function PlaceField({
  place,
  other,
  isPriced,
  onOpenSaved,
  onOpenMap,
}: {
  place: PlaceState
  /**
   * The opposite end of the same ride, needed only for the suggestions.
   */
  other: PlaceState
  /** Whether the back end has found it, even if the search has not. */
  isPriced: boolean
  onOpenSaved: () => void
  onOpenMap: () => void
}) {
  const { name, placeholder, onMap } = ENDS[place.end]
  const { suggestions, isSearching, foundNothing } = useSuggestions(place, other)
  // Held here and not in the field, because a recalled text opens or closes the list from outside
  // it.
  const [isOpen, setIsOpen] = useState(false)
  // Opens the list at each edit, as an earlier choice or recall may have closed it.
  const type = (text: string) => {
    place.type(text)
    setIsOpen(true)
  }

  // A recent text goes to `place.recall`: when that returns true the suggestions close, otherwise
  // they open so that the user can pick a match. "Here" is passed to `choose` only while the place
  // has no `locatedAt`, since choosing would replace the live position with a fixed one.
  return (
    <div
      role="group"
      aria-label={`Elegir ${name.toLowerCase()}`}
      className="grid content-start gap-2.5"
    >
      <SuggestField
        {...{ placeholder, suggestions, isOpen }}
        label={name}
        labelEnd={
          <RecentPlaces place={place} onChoose={(text) => setIsOpen(!place.recall(text))} />
        }
        start={
          <span className="size-3 rounded-full" style={{ background: MARKERS[place.end].color }} />
        }
        value={place.text}
        onChange={type}
        // The text of a found place is selected, so that typing replaces it.
        selectsOnFocus={!place.isTyped}
        isLoading={isSearching || place.isPending}
        noneText={isSearching ? 'Buscando ubicaciones...' : undefined}
        error={faultOf(place)}
        hint={
          foundNothing && !isPriced && 'Sin resultados todavía. Prueba otro nombre o usa el mapa.'
        }
        keyOf={({ id }) => id}
        renderSuggestion={(suggestion) => <Suggestion suggestion={suggestion} />}
        onChoose={({ wholeName, coords, isCurrentLocation }) => {
          // Choosing "here" keeps the device's position, which goes on being updated.
          if (!isCurrentLocation || !place.locatedAt) place.choose(wholeName, coords)
        }}
        onOpenChange={setIsOpen}
      />
      <div className="flex flex-wrap gap-x-5 gap-y-3">
        <button type="button" className={SMALL_ACTION} onClick={onOpenSaved}>
          <Bookmark />
          Mis direcciones
        </button>
        <button type="button" className={SMALL_ACTION} onClick={onOpenMap}>
          <MapPin />
          {onMap}
        </button>
      </div>
    </div>
  )
}

/**
 * The icon is hidden from screen readers, because the badge already says the category in words.
 */
const Suggestion = ({ suggestion }: { suggestion: PlaceSuggestion }) => (
  <span className="flex items-center gap-3">
    <span aria-hidden>{placeCategoryIcon(suggestion)}</span>
    <span className="min-w-0 flex-1">
      <span className="block truncate font-semibold">{suggestion.shortLabel}</span>
      <span className="block truncate text-note text-soft">{suggestion.label}</span>
    </span>
    <Badge>{placeCategoryLabel(suggestion)}</Badge>
  </span>
)

function RecentPlaces({
  place,
  onChoose,
}: {
  place: PlaceState
  /**
   * Gets the text of the entry, which is also its value and its key, so the recent texts must be
   * distinct.
   */
  onChoose: (text: string) => void
}) {
  const { recent, chooseRecent } = ENDS[place.end]
  // With nothing remembered, the picker and the button that clears it both disappear.
  if (place.recent.length === 0) return null
  // The select's value stays empty, so it returns to its prompt after each choice and the same
  // entry can be chosen twice in a row. Being transparent, it can't show its own focus, so the
  // span around it draws the outline. The visible words are hidden from screen readers, as the
  // select has them as its label.
  return (
    <span className="flex min-w-0 gap-4 whitespace-nowrap *:last:shrink-0">
      <span className="relative inline-flex min-w-0 items-center gap-1 rounded text-soft has-focus-visible:outline-2 has-focus-visible:outline-accent">
        <span aria-hidden className="truncate">
          {recent}
        </span>
        <ChevronDown className="size-4 shrink-0" />
        {/* The phone's own picker, lying invisibly over the words. */}
        <select
          aria-label={recent}
          className="absolute inset-x-0 -inset-y-2 w-full cursor-pointer bg-panel text-[1rem] text-ink opacity-0"
          value=""
          onChange={(event) => onChoose(event.target.value)}
        >
          <option value="">{chooseRecent}</option>
          {place.recent.map((text) => (
            <option key={text}>{text}</option>
          ))}
        </select>
      </span>
      <button type="button" className={SMALL_ACTION} onClick={() => place.forgetRecent()}>
        Limpiar historial
      </button>
    </span>
  )
}
