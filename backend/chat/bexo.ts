/*
 * Picks a ready-made answer to a question put to the assistant. Each entry of an ordered table
 * pairs a pattern with a text, or with a function that builds the text from the user's own data.
 * answerOfBexo walks the table from the top, and its result is what chats.ts sends back as the
 * assistant's line.
 */
import { formatCoins, formatFires } from '@/core/format'
import type { StoredUser } from '../server/world.ts'

/**
 * The function form is for texts that need the user's balances or name, read when the question
 * comes.
 */
type Answer = string | ((user: StoredUser) => string)

/** The assistant's answers. The first one whose words match the question is given. */
const ANSWERS: [words: RegExp, answer: Answer][] = [
  [
    /\b(ser|hago|hacerme|trabajar\b.*)( una?)? (conductor|transportista|chofer)/i,
    'Para ser conductor, verifica tu identidad en tu perfil y escribe a soporte (@tarvoqor_soporte_bot, en Telegram): el equipo activa tu rol.',
  ],
  [
    /saldo|balance|cu[aá]nto tengo|fuego|moneda/i,
    (user) =>
      `Tienes ${formatFires(user.fires_balance)} y ${formatCoins(user.coins_balance)}. Con los Fuegos pagas en tiendas y viajes; las Monedas se ganan y se usan en los juegos.`,
  ],
  [
    /bingo|rifa|jueg|jugar|sala/i,
    'En Juegos encuentras bingo, tres en raya, caída y más. ¿Te dieron un código de sala? Escríbelo en "Unirse Rápido", en el Lobby.',
  ],
  [
    /transporte|delivery|env[ií]o|viaje|taxi|carro|conductor/i,
    'Para pedir un viaje usa el botón verde de arriba y elige Transporte. Cuando un conductor lo acepte, podrás escribirle desde este mismo chat.',
  ],
  [
    /tienda|producto|comprar|precio|pan\b/i,
    'En el Mercado buscas productos de todas las tiendas. Y si entras en una tienda, en 🏬 le escribes directo a su equipo.',
  ],
  [
    /documento|tr[aá]mite|curr[ií]culum|\bcv\b/i,
    'Algunas tiendas preparan documentos: los eliges como un producto, llenas las preguntas y te llega el PDF. También puedes armar tu CV aquí.',
  ],
  [/retir|cobrar|banco/i, 'Desde tu Perfil, en Retirar, pasas tus Fuegos a bolívares o a USDT.'],
  [/gracias|chao|adi[oó]s/i, '¡Con gusto! Aquí estoy cuando me necesites. 💙'],
  [
    /hola|buen[oa]s|epa|qu[eé] tal/i,
    (user) => `¡Hola, ${user.display_name?.split(' ')[0] ?? user.username}! ¿En qué te ayudo?`,
  ],
]

/** A small stand-in for the platform's assistant. */
export function answerOfBexo(question: string, user: StoredUser): string {
  // Order decides: "Hola, ¿tienen pan?" fits both the shop and the greeting patterns, and gets the
  // shop answer because that entry stands higher. A new broad pattern placed near the top would
  // hide those below it.
  const answer = ANSWERS.find(([words]) => words.test(question))?.[1]
  if (typeof answer === 'function') return answer(user)
  // No pattern matched, so answer is undefined here.
  return (
    answer ??
    'Esa todavía no me la sé. 🙈 Pregúntame por tiendas, Fuegos, juegos, transporte o documentos.'
  )
}
