/** The same in both themes: they lie on the map's colours, not on the page's. */
export const MARKERS = {
  from: { name: 'Punto de origen', color: '#22d3ee' },
  to: { name: 'Punto de destino', color: '#f97316' },
  driver: { name: 'Posición del transportista', color: '#a78bfa' },
  picked: { name: 'Punto elegido', color: '#f97316' },
}

export type MarkerKind = keyof typeof MARKERS
