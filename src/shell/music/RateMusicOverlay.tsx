import { useState } from 'react'
import { PageLayer } from '@/ui/overlays/PageLayer'
import { type Calculation, CalculatorPanel } from './CalculatorPanel'
import { MusicPlayer } from './MusicPlayer'

export interface OpenPanels {
  calculator: boolean
  music: boolean
}

/** The music player's state for the header's rate badge. */
export interface MusicReport {
  playing: boolean
  volume: number
  hasTrack: boolean
  source: 'app' | 'local'
}

export interface RateMusicOverlayProps {
  panels: OpenPanels
  onClose: () => void
  /** Bs per dollar; null while unknown. */
  rate: number | null
  onBuy: () => void
  onHistory: (tab: 'fires' | 'coins') => void
  onMusicReport: (report: MusicReport) => void
}

/**
 * The calculator and the music player over the page. They stay open while the user changes pages.
 */
export function RateMusicOverlay({ panels, onMusicReport, ...props }: RateMusicOverlayProps) {
  const { rate, onClose } = props
  const [calculation, setCalculation] = useState<Calculation>({ mode: 'multiply', amount: '' })
  return (
    <PageLayer
      isOpen={panels.calculator || panels.music}
      label="Tasa BCV / Reproductor"
      onClose={onClose}
    >
      {panels.calculator && rate !== null && (
        <CalculatorPanel {...{ ...props, rate, calculation }} onChange={setCalculation} />
      )}
      {panels.music && <MusicPlayer onClose={onClose} onReport={onMusicReport} />}
    </PageLayer>
  )
}
