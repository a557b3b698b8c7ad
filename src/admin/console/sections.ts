import {
  BadgeCheck,
  BadgeDollarSign,
  Building2,
  ChartColumn,
  FileClock,
  Flame,
  Gift,
  HandCoins,
  House,
  Landmark,
  type LucideIcon,
  MapPin,
  Megaphone,
  ShoppingBasket,
  Store,
  UserPlus,
  Users,
  Wallet,
} from 'lucide-react'
import type { SectionPath } from '../sectionContents'

/** The bar's entries, in its order. */
export const SECTIONS = Object.entries({
  '': ['Estadísticas', ChartColumn],
  users: ['Usuarios', Users],
  kyc: ['KYC', BadgeCheck],
  stores: ['Tiendas', Store],
  places: ['Lugares', Building2],
  'garage-sales': ['Comunidades (Ventas)', ShoppingBasket],
  franchises: ['Franquicias', House],
  welcome: ['Bienvenida', Gift],
  'fire-requests': ['Solicitudes', Flame],
  redemptions: ['Canjes', HandCoins],
  fiat: ['FIAT', BadgeDollarSign],
  marketing: ['Marketing', Megaphone],
  ubicacion: ['Ubicación', MapPin],
  'platform-wallet': ['Billetera TarvoQOR', Wallet],
  referrals: ['Referidos', UserPlus],
  'store-leads': ['Leads Tiendas', Landmark],
  changelog: ['Changelog', FileClock],
} satisfies Record<SectionPath, [label: string, icon: LucideIcon]>).map(
  ([path, [label, Icon]]) => ({ path: path as SectionPath, label, Icon }),
)
