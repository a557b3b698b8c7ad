/** The two ends of a ride, with the form's texts for each. */
export const ENDS = {
  from: {
    name: 'Origen',
    placeholder: 'Busca una dirección, avenida o lugar',
    onMap: 'Seleccionar origen en mapa',
    recent: 'Últimos orígenes',
    chooseRecent: 'Selecciona un origen reciente...',
  },
  to: {
    name: 'Destino',
    placeholder: 'Busca el destino exacto',
    onMap: 'Seleccionar destino en mapa',
    recent: 'Últimos destinos',
    chooseRecent: 'Selecciona un destino reciente...',
  },
}

export type End = keyof typeof ENDS
