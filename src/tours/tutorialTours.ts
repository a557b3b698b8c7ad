/*
 * Holds the guided tours as plain data. Each entry of `TUTORIAL_TOURS` is a `TutorialConfig` with
 * its steps listed in order, and a step's `action` says what kind of step it is. A `target` has to
 * match the `data-tutorial-target` or the id of an element on the page, so renaming one there
 * means renaming it here. Actions that begin with `simulate-` count as practices for `isPractice`.
 * The wallet texts spell out the 100 Fuegos minimum and the 5% fee, while the wallet practice
 * imports its terms, so a change of terms has to be repeated in these texts by hand.
 */
import { paths } from '@/core/links/paths'
import type { TutorialConfig, TutorialStep } from './records'

/**
 * The closing step of the first two tours; the market tour ends with a wording of its own. Both
 * tours hold this same object, not copies, so code that changed it in one tour would change it in
 * the other as well. It has no `target`, because it speaks of the profile while the user may be on
 * another page. The section that it names, "Tutoriales", is plain text and has to be kept in step
 * with the profile's own heading.
 */
const WHERE_TO_REPEAT: TutorialStep = {
  action: 'center',
  position: 'center',
  title: 'Tutoriales en tu Perfil',
  text: 'Puedes repetir cualquier tutorial desde tu perfil, en la sección "Tutoriales", debajo de los ajustes.',
}

/** The guided tours on offer, in the order in which the profile lists them. */
export const TUTORIAL_TOURS: TutorialConfig[] = [
  {
    id: 'onboarding-v1',
    name: 'Bienvenida + Bingo',
    description: 'Reclama tu premio de bienvenida y aprende a jugar bingo paso a paso',
    steps: [
      {
        action: 'intro',
        position: 'center',
        title: 'Bienvenido a TarvoQOR',
        text: 'Te mostramos cómo reclamar tu regalo de bienvenida, dónde están los juegos y cómo se juega bingo.',
      },
      {
        action: 'highlight-wait-click',
        target: 'inbox-button',
        position: 'bottom',
        title: 'Tu Buzon',
        text: 'Aquí llegan tus mensajes, premios y notificaciones. Ya te espera un regalo de bienvenida.',
      },
      {
        action: 'simulate-inbox',
        target: 'welcome-message-accept',
        position: 'bottom',
        title: 'Reclama tu Premio',
        text: 'Presiona "Aceptar Bienvenida" para recibir Monedas y Fuegos gratis.',
      },
      {
        action: 'navigate',
        navigateTo: paths.games,
        target: 'nav-games',
        position: 'center',
        title: 'Seccion Juegos',
        text: 'En la sección de juegos encuentras el bingo.',
      },
      {
        action: 'navigate',
        navigateTo: paths.bingo,
        position: 'center',
        title: 'Lobby de Bingo',
        text: 'En este lobby te unes a una sala de bingo o creas la tuya. Ahora vas a crear la primera.',
      },
      {
        action: 'simulate-modal',
        target: 'bingo-create-room-btn',
        position: 'bottom',
        title: 'Crear Sala',
        text: 'Crea tu primera sala de bingo. Presiona el botón resaltado para practicar.',
      },
      {
        action: 'center',
        position: 'center',
        title: 'Compra Cartones',
        text: 'Compra al menos un cartón antes de que empiece la partida. Con más cartones tienes más oportunidades de ganar.',
      },
      {
        action: 'center',
        position: 'center',
        title: 'Espera Jugadores',
        text: 'Una sala necesita al menos 2 jugadores. Cuando todos están listos, el host presiona "Iniciar Partida".',
      },
      {
        action: 'simulate-game',
        target: 'simulated-bingo-card',
        position: 'center',
        title: 'Tu Carton',
        text: 'Presiona el dado para sacar números, tócalos en tu cartón y completa una línea para ganar.',
      },
      {
        action: 'celebration',
        position: 'center',
        title: 'Felicidades!',
        text: 'Completaste tu primer bingo. Ahora puedes explorar por tu cuenta.',
      },
      WHERE_TO_REPEAT,
    ],
  },
  {
    id: 'wallet-tutorial-v1',
    name: 'Tu Billetera y Fuegos',
    description: 'Aprende a comprar y retirar fuegos de forma segura',
    steps: [
      {
        action: 'intro',
        position: 'center',
        title: 'Tu Billetera',
        text: 'Tienes dos saldos: Monedas, que son experiencia, y Fuegos, que tienen valor real. Te mostramos cómo manejarlos.',
      },
      {
        action: 'highlight-wait-click',
        target: 'profile-fires-balance',
        position: 'top',
        title: 'Balance de Fuegos',
        text: 'Esta es tu billetera de Fuegos. Puedes comprarlos o retirarlos. Tócala para ver las opciones.',
      },
      {
        action: 'simulate-bcv-calculator',
        position: 'center',
        title: 'Calculadora Bs',
        text: 'Antes de comprar, multiplica la tasa oficial por un monto en USD, o divide un monto en Bs para verlo en USD. La tasa se actualiza en tiempo real.',
      },
      {
        action: 'simulate-wallet',
        phase: 'buy',
        position: 'center',
        title: 'Comprar Fuegos',
        text: 'Los Fuegos se pagan por transferencia bancaria o con USDT. Practica una compra.',
      },
      {
        action: 'center',
        position: 'center',
        title: 'Solicitud Enviada',
        text: 'Tu solicitud queda "Pendiente" hasta que un administrador la revisa y acredita tus Fuegos, casi siempre en minutos.',
      },
      {
        action: 'highlight-wait-click',
        target: 'profile-fires-balance',
        position: 'top',
        title: 'Fuegos Acreditados',
        text: 'Al aprobarse la compra, tu saldo se actualiza. Usa tus Fuegos en juegos, tiendas y transporte, o retíralos.',
      },
      {
        action: 'simulate-wallet',
        phase: 'redeem',
        position: 'center',
        title: 'Retirar Fuegos',
        text: 'Retiras desde 100 Fuegos, con una comisión del 5%: para recibir 1.000 se descuentan 1.050.',
      },
      {
        action: 'center',
        position: 'center',
        title: 'Solicitud de Retiro',
        text: 'Igual que una compra, el retiro queda "Pendiente" hasta que un administrador lo procesa. El dinero llega a tu cuenta bancaria o a tu billetera cripto.',
      },
      {
        action: 'navigate',
        position: 'center',
        title: 'Supply de Fuegos',
        text: 'La plataforma emite los Fuegos con un suministro limitado. Cuántos circulan, cuántos están reservados y cuántos se han emitido es público en su sección de economía.',
      },
      {
        action: 'celebration',
        position: 'center',
        title: 'Listo!',
        text: 'Tus compras se acreditan al aprobarse y tus retiros llevan una comisión del 5%.',
      },
      WHERE_TO_REPEAT,
    ],
  },
  {
    id: 'market-tutorial-v1',
    name: 'Comprar en el Mercado',
    description:
      'Aprende a buscar productos, agregarlos al carrito, pedir delivery y pagar paso a paso',
    steps: [
      {
        action: 'intro',
        position: 'center',
        title: 'Mercado TarvoQOR',
        text: 'Te mostramos cómo encontrar una tienda, elegir productos, pedirlos a tu casa y completar la compra.',
      },
      {
        action: 'navigate',
        navigateTo: paths.market,
        position: 'center',
        title: 'Vamos al Mercado',
        text: 'Este es el mercado de verdad: aquí empiezan todas tus compras.',
      },
      {
        action: 'highlight-wait-click',
        target: 'market-search',
        position: 'bottom',
        title: 'Busca lo que necesitas',
        text: 'Escribe el nombre de un producto, una tienda o una comida y verás opciones en segundos.',
      },
      {
        action: 'highlight-wait-click',
        target: 'market-store-card',
        position: 'bottom',
        title: 'Explora tiendas activas',
        text: 'También puedes entrar directo a una tienda para ver su catálogo, sus promociones y su delivery.',
      },
      {
        action: 'simulate-market',
        position: 'center',
        title: 'Simulación de compra',
        text: 'Elige un producto, agrégalo al carrito, indica tu dirección, revisa el delivery y paga.',
      },
      {
        action: 'celebration',
        position: 'center',
        title: 'Tu pedido quedó listo',
        text: 'Así llega una compra del mercado a tu casa, o a donde la necesites.',
      },
      {
        action: 'center',
        position: 'center',
        title: 'Repítelo cuando quieras',
        text: 'Este tutorial te espera en tu perfil. Puedes repetirlo las veces que quieras.',
      },
    ],
  },
]
