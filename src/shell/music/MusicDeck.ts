import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import { createListeners } from '@/ui/listeners'
import { toast } from '@/ui/overlays/toast'
import type { MusicTrack } from '../records'
import {
  allowsMutedStart,
  clampVolume,
  type MusicSource,
  readSavedMusic,
  saveMusic,
  saveMutedStart,
} from './preferences'
import { wrapIndex } from './tracks'

declare global {
  interface Window {
    /** The element that is playing now. */
    __tq_music_audio__?: HTMLAudioElement
  }
}

export interface DeckState {
  tracks: MusicTrack[]
  index: number
  /** The source that the tracks came from. */
  source: MusicSource
  isPlaying: boolean
  /** In seconds; 0 while unknown. */
  position: number
  duration: number
  volume: number
  /** The browser refuses to start until the user presses something. */
  isBlocked: boolean
  /** The browser allowed only a silent start. */
  isMuted: boolean
  isLoading: boolean
  hasFailed: boolean
}

async function readPlaylist(): Promise<MusicTrack[]> {
  const params = { _ts: Date.now() }
  const answer = await http.get<{ items?: MusicTrack[] }>('/api/music/playlist', { params })
  return listOf(answer?.items)
}

/** The name of the error that kept an element from playing; undefined when it plays. */
const tryToPlay = (audio: HTMLAudioElement): Promise<string | undefined> =>
  audio.play().then(
    () => undefined,
    ({ name }: Error) => name,
  )

/** Plays a list of tracks one after the other, and remembers the position. */
export class MusicDeck {
  private state: DeckState = {
    tracks: [],
    index: 0,
    source: 'app',
    isPlaying: false,
    position: 0,
    duration: 0,
    volume: readSavedMusic().volume,
    isBlocked: false,
    isMuted: false,
    isLoading: true,
    hasFailed: false,
  }
  private changes = createListeners()
  private audio?: HTMLAudioElement
  private isDiscarded = false

  subscribe = this.changes.watch
  getState = () => this.state

  private set(change: Partial<DeckState>): void {
    this.state = { ...this.state, ...change }
    this.changes.tell()
  }

  /** Plays the platform's list, from its beginning or from where the last visit stopped. */
  async playPlatformList({ idx, time } = { idx: 0, time: 0 }): Promise<void> {
    this.set({ isLoading: true, hasFailed: false })
    try {
      const tracks = await readPlaylist()
      if (!this.isDiscarded) this.playList(tracks, 'app', idx, time)
    } catch {
      this.set({ hasFailed: true })
    }
    this.set({ isLoading: false })
  }

  playList(tracks: MusicTrack[], source: MusicSource, index = 0, time = 0): void {
    this.silence()
    this.releaseFiles()
    this.set({ tracks, source, index: 0, position: 0, duration: 0 })
    this.playTrack(index, time)
  }

  playTrack(wanted: number, time = 0): void {
    const { tracks, volume } = this.state
    const index = wrapIndex(wanted, tracks.length)
    const url = tracks[index]?.url
    if (!url) return
    this.silence()
    const audio = new Audio(url)
    audio.setAttribute('playsinline', '')
    audio.preload = 'auto'
    audio.loop = tracks.length === 1
    audio.volume = volume
    const follow = (event: string, change: () => void) =>
      // Events of an element that has been replaced no longer count.
      audio.addEventListener(event, () => audio === this.audio && change())
    follow('loadedmetadata', () => {
      if (time > 0) audio.currentTime = Math.min(time, audio.duration)
      this.followProgress()
    })
    follow('timeupdate', () => this.followProgress())
    follow('play', () => this.set({ isPlaying: true }))
    follow('pause', () => this.set({ isPlaying: false }))
    follow('ended', () => this.playTrack(index + 1))
    this.audio = audio
    window.__tq_music_audio__ = audio
    this.set({ index, position: 0 })
    saveMusic({ idx: index, time, playing: true, volume })
    void this.start()
  }

  toggle(): void {
    if (this.audio?.paused) {
      void this.resume()
    } else {
      this.audio?.pause()
      this.save()
    }
  }

  async resume(): Promise<void> {
    await this.start()
    this.save()
  }

  resumeIfPaused(): void {
    if (this.audio?.paused) void this.resume()
  }

  /** Moves to a point in the track: 0 is its start, 1 its end. */
  seek(part: number): void {
    const { audio } = this
    if (!audio || !Number.isFinite(audio.duration)) return
    audio.currentTime = Math.min(1, Math.max(0, part)) * audio.duration
    this.followProgress()
  }

  setVolume(value: number): void {
    const volume = clampVolume(value)
    if (this.audio) this.audio.volume = volume
    this.set({ volume })
    this.save()
  }

  unmute(): void {
    if (!this.audio) return
    this.audio.muted = false
    this.set({ isMuted: false })
    saveMutedStart(false)
    this.resumeIfPaused()
  }

  /** Stops the music for good. */
  discard(): void {
    this.isDiscarded = true
    this.silence()
    this.releaseFiles()
  }

  /** Starts the music. If the browser refuses, a silent start may still be allowed. */
  private async start(): Promise<void> {
    const { audio } = this
    if (!audio) return
    let failure = await tryToPlay(audio)
    if (failure === 'NotAllowedError' && allowsMutedStart()) {
      audio.muted = true
      failure = await tryToPlay(audio)
      if (failure) audio.muted = false
      else saveMutedStart(true)
    }
    if (audio !== this.audio) return
    if (failure === 'NotSupportedError') toast.error('No se pudo reproducir esta canción')
    this.set({ isBlocked: failure === 'NotAllowedError', isMuted: audio.muted })
  }

  private followProgress(): void {
    const { currentTime, duration } = this.audio!
    if (Number.isFinite(duration)) this.set({ position: currentTime, duration })
  }

  private save(): void {
    const { index, volume } = this.state
    if (!this.audio) return
    const { currentTime, paused } = this.audio
    saveMusic({ idx: index, time: currentTime, playing: !paused, volume })
  }

  private silence(): void {
    const { audio } = this
    if (!audio) return
    this.audio = undefined
    delete window.__tq_music_audio__
    audio.pause()
    // Without a source, the element also stops loading.
    audio.removeAttribute('src')
    audio.load()
    this.set({ isPlaying: false })
  }

  private releaseFiles(): void {
    for (const { url } of this.state.tracks) if (url?.startsWith('blob:')) URL.revokeObjectURL(url)
  }
}
