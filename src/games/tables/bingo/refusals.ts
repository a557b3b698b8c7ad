import { getBackendErrorMessage } from '@/core/net/failures'

/** What a refusal in a running game says to the player; null for a draw that came too soon. */
export function refusalOf(message = ''): { text: string; isError: boolean } | null {
  if (message.includes('espera un momento')) return null
  if (message.includes('All numbers')) {
    return { text: '¡Todos los números han sido cantados!', isError: false }
  }
  if (!/experiencia/i.test(message)) {
    return { text: getBackendErrorMessage({ message }, 'Error en Bingo'), isError: true }
  }
  const [points] = /\d+/.exec(message) ?? []
  const lack = points ? `faltan ${Number(points)} puntos de experiencia` : 'falta experiencia'
  return { text: `Todavía te ${lack} para esta función`, isError: true }
}
