/** The dungeon's colours, the same in both themes. The drawings in `dungeonArt.svg` use them too. */
export const PALETTE = {
  dark: '#0a0f1a',
  player: '#22d3ee',
  hurt: '#ef4444',
  bomb: '#f59e0b',
  life: { full: '#22c55e', half: '#f59e0b', low: '#ef4444', track: '#334155' },
  map: {
    floor: '#ffffff26',
    entrance: '#22c55e',
    exit: '#3b82f6',
    openExit: '#60a5fa',
    foe: '#ef4444',
    boss: '#a855f7',
  },
}
