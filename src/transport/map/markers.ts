/** The same colours in both themes: they lie on the map, not on the page. */
export const MARKERS = {
  from: { name: 'Punto de origen', color: '#22d3ee' },
  to: { name: 'Punto de destino', color: '#f97316' },
  driver: { name: 'Posición del transportista', color: '#a78bfa' },
  picked: { name: 'Punto elegido', color: '#f97316' },
}

export type MarkerKind = keyof typeof MARKERS
