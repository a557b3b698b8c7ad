import type { MusicTrack } from '../records'

/** An index in a list that repeats: −1 is the last item, its length the first again. */
export const wrapIndex = (index: number, length: number): number =>
  ((index % length) + length) % length

/** The songs among picked files, in the picker's order. */
export const tracksFromFiles = (files: File[]): MusicTrack[] =>
  files
    .filter(({ type }) => type.toLowerCase().startsWith('audio/'))
    .map((file, index) => {
      const name = file.name || `track-${index + 1}`
      return {
        id: `local-${index}-${name}`,
        title: name.replace(/\.[a-z0-9]+$/i, ''),
        artist: 'Tu música',
        url: URL.createObjectURL(file),
      }
    })

/** "2:05" */
export function timeText(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds))
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}
