/*
 * Draws the transport buttons, the position and volume sliders and the song list from the deck's
 * state. It keeps no state of its own: a press calls the deck, and the result comes back through
 * `state`.
 */
import { Pause, Play, SkipBack, SkipForward } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Slider } from '@/ui/fields/Slider'
import { IconButton } from '@/ui/IconButton'
import { List, ListRow } from '@/ui/lists/List'
import type { DeckState, MusicDeck } from './MusicDeck'
import { timeText } from './tracks'

/**
 * "Anterior" on the first song passes −1 and "Siguiente" on the last passes the list's length, so
 * `playTrack` has to accept indexes just outside the list. Rows pass their own place, which is
 * also their key when a track has no id.
 */
export function PlayerControls({ deck, state }: { deck: MusicDeck; state: DeckState }) {
  // Position and duration are in seconds, volume runs from 0 to 1. The position slider works in
  // thousandths of the song: 50 s of 200 s gives 250, and dragging to 250 seeks to the fraction
  // 0.25. A duration of 0 shows 0 instead of dividing by it.
  const { tracks, index, isPlaying, position, duration, volume } = state
  // The slider's value in words, because its raw number is only a thousandth: 125.7 s of 200 s
  // reads "2:05 de 3:20".
  const times = `${timeText(position)} de ${timeText(duration)}`
  return (
    <>
      <div className="flex items-center justify-center gap-3">
        <IconButton
          label="Anterior"
          icon={<SkipBack />}
          onClick={() => deck.playTrack(index - 1)}
        />
        <Button
          title="Play/Pause"
          icon={isPlaying ? <Pause /> : <Play />}
          className="min-w-32"
          onClick={() => deck.toggle()}
        >
          {isPlaying ? 'Pausar' : 'Play'}
        </Button>
        <IconButton
          label="Siguiente"
          icon={<SkipForward />}
          onClick={() => deck.playTrack(index + 1)}
        />
      </div>
      <div>
        <div className="flex items-center gap-3 text-note text-soft">
          <span className="w-9">{timeText(position)}</span>
          <Slider
            label="Posición"
            max={1000}
            value={duration > 0 ? Math.floor((position / duration) * 1000) : 0}
            valueText={times}
            onChange={(thousandths) => deck.seek(thousandths / 1000)}
          />
          <span className="w-9 text-right">{timeText(duration)}</span>
        </div>
        <div className="flex items-center gap-3 text-note text-soft">
          <span className="w-9">Vol</span>
          <Slider
            label="Volumen"
            max={1}
            step={0.01}
            value={volume}
            valueText={`${Math.round(volume * 100)} %`}
            onChange={(value) => deck.setVolume(value)}
          />
        </div>
      </div>
      <List label="Canciones">
        {tracks.map(({ id, title, artist }, place) => (
          <ListRow
            key={id ?? place}
            title={title || '—'}
            note={artist}
            isSelected={place === index}
            onPress={() => deck.playTrack(place)}
          />
        ))}
      </List>
    </>
  )
}
