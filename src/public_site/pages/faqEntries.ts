/*
 * Builds the questions and answers of the FAQ as plain text. A few answers depend on settings:
 * these are read once into constants when the module loads, and an answer's sentences are then
 * joined with spaces, skipping those that came out false, undefined or empty. The list is
 * therefore fixed for as long as the module stays loaded, and a missing setting shortens an answer
 * instead of leaving a gap in it.
 */
import { formatUsd } from '@/core/format'
import { publicOrigin } from '@/core/links/links'
import { toNumber } from '@/core/numbers'
import { parseUrl } from '@/core/parseUrl'
import { SOCIAL_ACCOUNT_HANDLE, STORE_PLAN_YEARLY_USD, SUPPORT_BOT_URL } from '@/core/settings'

export interface FaqEntry {
  question: string
  /**
   * One string with no markup; its sentences run on in a single paragraph.
   */
  answer: string
}

/** An answer without the sentences whose setting has no value. */
const entry = (question: string, ...sentences: (string | false | undefined)[]): FaqEntry => ({
  question,
  answer: sentences.filter(Boolean).join(' '),
})

/**
 * Put into the answers about the web version and about where to get the app, so both name the same
 * address.
 */
const site = publicOrigin()
/**
 * Made a number because it is compared with zero and divided by 365 below. A yearly price of 73,
 * for instance, gives 0.20 a day.
 */
const yearly = toNumber(STORE_PLAN_YEARLY_USD)
/**
 * Takes the bot's name from the last part of the link's path that isn't empty. A path of
 * "/some_bot/" splits into "", "some_bot" and "", and findLast skips the empty end. If the setting
 * doesn't parse or has no path, this is undefined and the support answer omits its Telegram
 * sentence.
 */
const bot = parseUrl(SUPPORT_BOT_URL)?.pathname.split('/').findLast(Boolean)

/**
 * A sentence that depends on a setting is written as a condition followed by && and the text, so a
 * failed condition passes a falsy value that entry drops. Without a yearly price above zero, the
 * answer on store costs goes straight from the free catalogue to what the plan includes. Sentences
 * need their own full stop, as the join adds only a space.
 */
export const FAQ_ENTRIES: FaqEntry[] = [
  entry(
    '¿Qué es TarvoQOR?',
    'Es una sola aplicación para vender, comprar, moverte y jugar en Venezuela: tiendas en línea, mercado, delivery con Ruvo, juegos (bingo, rifas y póker), una economía dual de Fires y Coins, y Bexo, tu asistente con IA.',
  ),
  entry(
    '¿TarvoQOR es una app o una página web?',
    `Las dos cosas. Úsala en el navegador, en ${site}, o instala la app de Android: tienen las mismas funciones.`,
  ),
  entry(
    '¿Qué son los Fires?',
    'Son la moneda premium; en la app los verás como Fuegos. Se compran por transferencia bancaria o con criptomonedas, y se usan en tiendas, delivery, rifas, bingo y funciones exclusivas.',
  ),
  entry(
    '¿Qué son los Coins?',
    'Son la moneda de recompensa. Los ganas jugando, en rifas, invitando amigos, cumpliendo misiones y con tu actividad, y los usas en juegos y recompensas.',
  ),
  entry(
    '¿Cómo juego bingo online?',
    'Crea tu cuenta, abre la sección Bingo y elige una sala de 75 o 90 bolas. Compra tus cartones con Fires o Coins; si completas la figura ganadora, el premio llega solo a tu billetera.',
  ),
  entry(
    '¿Cómo funcionan las rifas?',
    'Compras tus números con Fires o Coins. El sorteo se hace cuando se venden todos o en la fecha anunciada, y el premio se acredita en la billetera de quien gana.',
  ),
  entry(
    '¿Cuánto cuesta tener una tienda?',
    'Tu primer catálogo es gratis.',
    yearly > 0 &&
      `El plan anual cuesta ${formatUsd(yearly)}, unos ${formatUsd(yearly / 365)} al día.`,
    'El plan incluye tienda en línea, punto de venta, inventario, pedidos, delivery y reportes.',
  ),
  entry(
    '¿Puedo vender sin tener un local?',
    'Sí. Tu tienda puede ser totalmente digital: vende productos, servicios o comida para delivery, y crece después como franquicia.',
  ),
  entry(
    '¿Qué es Ruvo?',
    'Es el servicio de delivery y transporte de TarvoQOR: viajes, paquetes y diligencias, que pagas con Fires o con otros medios.',
    'Para pedir un viaje, entra y pulsa «Pedir un viaje» en el inicio.',
  ),
  entry(
    '¿Cómo me hago conductor?',
    'Verifica tu identidad en tu perfil y escribe a soporte: el equipo activa tu rol.',
  ),
  entry(
    '¿Es seguro comprar y vender en TarvoQOR?',
    'Sí. Cada movimiento de tu billetera queda en un libro contable interno, cada pedido pasa por estados que puedes verificar, y las comisiones y liquidaciones son automáticas.',
  ),
  entry(
    '¿Qué es Bexo?',
    'Es el asistente con IA de TarvoQOR. Con sus 21 herramientas responde sobre tu saldo y tus movimientos, analiza las ventas de tu tienda, redacta textos y lee facturas.',
  ),
  entry(
    '¿Cómo funcionan los referidos?',
    'Ganas comisiones por la actividad de quienes invitas, hasta en cinco niveles. Cada comisión se reparte entre el propietario, la plataforma, los promotores, quien invitó directamente y la red de referidos.',
  ),
  entry(
    '¿Dónde consigo la app?',
    `Entra en ${site} desde cualquier navegador. El paquete de Android se descarga desde tu perfil, con el botón "Actualizar app".`,
  ),
  entry(
    '¿Funciona en toda Venezuela?',
    'Sí. El mercado reúne tiendas de distintas ciudades, y la cobertura del delivery sigue creciendo.',
  ),
  entry(
    '¿Cómo contacto a soporte?',
    bot && `Nuestro canal principal es el bot de Telegram, @${bot}.`,
    'Puedes escribirnos en el chat de la app.',
    SOCIAL_ACCOUNT_HANDLE && `En redes somos ${SOCIAL_ACCOUNT_HANDLE}.`,
  ),
]
