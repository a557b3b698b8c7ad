export interface OpenPanels {
  calculator: boolean
  music: boolean
}

/** What the music player tells the header's rate badge. */
export interface MusicReport {
  playing: boolean
  volume: number
  hasTrack: boolean
  source: 'app' | 'local'
}

export interface RateMusicOverlayProps {
  panels: OpenPanels
  onClose: () => void
  /** Bs per dollar; none while unknown. */
  rate: number | null
  fires: number
  coins: number
  onBuy: () => void
  onHistory: (tab: 'fires' | 'coins') => void
  onMusicReport: (report: MusicReport) => void
}

export const RateMusicOverlay = (_props: RateMusicOverlayProps) => null
