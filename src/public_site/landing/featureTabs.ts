import { Bike, Bot, Gamepad2, Store, Users } from 'lucide-react'

/**
 * The tabs of the landing's tour. `npm run pictures` takes a picture of the application for each,
 * named after its id.
 */
export const LANDING_FEATURE_TABS = [
  {
    id: 'tiendas',
    title: 'Gestión de Tiendas',
    Icon: Store,
    place: 'bakery',
    screen: 'El catálogo de una panadería en TarvoQOR',
    description:
      'Tu primer catálogo es gratis. Inventario, cocina y ventas con un POS en tiempo real.',
    features: [
      'POS en Tiempo Real: factura rápido y cobra con QR o transferencia.',
      'Kitchen Display & Control de Cocina: los pedidos de tu restaurante, abasto o café, en orden y a la vista.',
      'Inventarios & Ingredientes: el stock baja solo con cada receta y te avisa a tiempo.',
    ],
  },
  {
    id: 'logistica',
    title: 'Transporte y Delivery',
    Icon: Bike,
    place: 'cart',
    screen: 'El pago de un viaje con Fuegos',
    description: 'Pide un viaje o un envío desde donde estés y síguelo por GPS hasta la puerta.',
    features: [
      'Viajes y Envíos P2P: paga con Fuegos y mira el recorrido en vivo en el mapa.',
      'Sé Conductor: regístrate, verifícate y gana con cada carrera.',
      'KYC y Seguridad: documentos revisados y controles en cada viaje.',
    ],
  },
  {
    id: 'bexo',
    title: 'IA Bexo Asistente',
    Icon: Bot,
    place: 'barber',
    screen: 'Una conversación con Bexo',
    description: 'El primer copiloto de negocios con IA pensado para el mercado venezolano.',
    features: [
      '21 Herramientas Inteligentes: redacta, analiza tus ventas, audita tus cuentas, optimiza y atiende.',
      'Consultas Naturales: pregúntale por tu saldo, tus movimientos o cómo va tu tienda.',
      'OCR Facturas: lee por ti facturas de papel y comprobantes del banco.',
    ],
  },
  {
    id: 'juegos',
    title: 'Juegos y Entretenimiento',
    Icon: Gamepad2,
    place: 'players',
    screen: 'Las salas abiertas en el lobby',
    description: 'Partidas en tiempo real con tus panas y con gente de todo el país.',
    features: [
      'Bingo V2: salas de 75 o 90 bolas, con chat y canto automático.',
      'Rifas Públicas y de Empresa: sorteos auditables, números con Coins o Fuegos y pago automático.',
      'Duelos Rápidos: reta a quien quieras en TicTacToe, Caída o Póker.',
    ],
  },
  {
    id: 'referidos',
    title: 'Sistema de Referidos',
    Icon: Users,
    place: 'hill',
    screen: 'El panel de comisiones de una promotora',
    description: 'Crecemos juntos: la plataforma comparte sus dividendos con la comunidad.',
    features: [
      '5 Niveles de Referidos: comisiones recurrentes de toda tu red.',
      'Dividendos Globales de Ruvo: el 15% de las ganancias de la plataforma se reparte solo.',
      'Estadísticas de Red: tus ganancias, códigos, enlaces de registro y el árbol de tu red.',
    ],
  },
] as const
