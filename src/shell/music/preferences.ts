/*
 * Keeps the player's settings between visits. Readers replace missing or malformed values with
 * defaults, so callers always get a usable type.
 */
import { anyRecord, readKept } from '@/core/kept'
import { readStored, writeStored } from '@/core/storage'

export type MusicSource = 'app' | 'local'
export type PickMode = 'folder' | 'single'

const STATE_KEY = 'tq_music_state_v1'
const SOURCE_KEY = 'tq_music_source_v1'
const PICK_MODE_KEY = 'tq_music_local_mode_v1'
const MUTED_START_KEY = 'tq_music_muted_autoplay_v1'

/** The track played last: `idx` in its list, `time` in seconds. */
export interface SavedMusic {
  idx: number
  time: number
  playing: boolean
  volume: number
}

const DEFAULT_VOLUME = 0.8

/**
 * Accepts numeric strings: "0.5" gives 0.5 and 3 gives 1. Whatever isn't finite gives 0, even
 * Infinity.
 */
export function clampVolume(value: unknown): number {
  const number = Number(value)
  return Number.isFinite(number) ? Math.min(1, Math.max(0, number)) : 0
}

/**
 * Only the types of `idx` and `time` are checked, so a saved index may lie beyond the current
 * list. The volume's default applies only when it is missing or null; unreadable text becomes 0.
 */
export function readSavedMusic(): Omit<SavedMusic, 'playing'> {
  const saved = readKept(STATE_KEY, anyRecord)
  return {
    idx: typeof saved?.idx === 'number' ? saved.idx : 0,
    time: typeof saved?.time === 'number' ? saved.time : 0,
    volume: clampVolume(saved?.volume ?? DEFAULT_VOLUME),
  }
}
export const saveMusic = (state: SavedMusic) => writeStored(STATE_KEY, state)

/**
 * Anything but 'local' counts as the platform's list, including nothing stored.
 */
export const readSource = (): MusicSource => (readStored(SOURCE_KEY) === 'local' ? 'local' : 'app')
export const saveSource = (source: MusicSource) => writeStored(SOURCE_KEY, source)

export const readPickMode = (): PickMode =>
  readStored(PICK_MODE_KEY) === 'single' ? 'single' : 'folder'
export const savePickMode = (mode: PickMode) => writeStored(PICK_MODE_KEY, mode)

/** Whether the player may start silently if the browser refuses to start with sound. */
export const allowsMutedStart = () => readStored(MUTED_START_KEY) !== '0'
/**
 * Stored as '1' or '0', since only '0' forbids it: a user who never chose is allowed.
 */
export const saveMutedStart = (isAllowed: boolean) =>
  writeStored(MUTED_START_KEY, isAllowed ? '1' : '0')
