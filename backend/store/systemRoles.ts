/*
 * Defines the permissions with which each role starts, and where a new staff member is sent to
 * find their work. Two shared lists build on each other: the till's permissions are part of the
 * managing ones, which the admin's role extends.
 */
import { paths } from '@/core/links/paths'
import { JOBS } from '@/store/people/jobs'

const TILL = ['store.pos.access', 'store.cash.open', 'store.cash.close']
/**
 * A permission added here reaches both `manager` and `admin`, and one added to `TILL` reaches
 * `seller` as well.
 */
const MANAGING = [
  'store.dashboard.access',
  ...TILL,
  'store.kitchen.access',
  'store.reports.view',
  'store.inventory.manage',
  'store.delivery.manage',
  'store.documents.view',
  'store.customers.view',
]

/**
 * Keeps the array it is given, without a copy: `seller` holds `TILL` itself, and `manager` holds
 * `MANAGING`. Copy the list before changing it for one person.
 */
const role = (display_name: string, description: string, permissions: string[]) => ({
  display_name,
  description,
  permissions,
})

/** The roles with which every store begins, by their key. */
export const SYSTEM_ROLES = {
  owner: role('Dueño', 'Puede hacerlo todo.', ['*']),
  admin: role('Admin', 'Lleva la tienda en nombre del dueño.', [
    ...MANAGING,
    'store.settings.manage',
    'store.documents.manage',
    'store.customers.manage',
    'store.accounting.view',
    'store.seller.clients.manage',
    'store.seller.orders.create',
    'store.seller.commissions.view',
  ]),
  manager: role('Manager', 'Atiende el día a día.', MANAGING),
  seller: role('Vendedor', 'Vende y cobra en caja.', TILL),
  marketing: role('Marketing', 'Ofertas y clientes.', [
    'store.dashboard.access',
    'store.customers.view',
  ]),
  mesonero: role('Mesonero', 'Toma los pedidos de las mesas.', [
    'store.pos.access',
    'store.kitchen.access',
  ]),
  delivery: role('Delivery', 'Entrega los pedidos.', ['store.delivery.manage']),
}

/**
 * Follows the keys above, so a new role there is accepted here at once.
 */
export type SystemRole = keyof typeof SYSTEM_ROLES

/**
 * Where a new staff member finds their work. A profile lists only the stores that its user runs or
 * sells for.
 */
export const wayToWork = (job: string): { text: string; url: string } =>
  job !== 'marketing' && Object.hasOwn(JOBS, job)
    ? { text: 'Abre la tienda en tu perfil, en «Mis tiendas».', url: paths.profile }
    : { text: 'Lo que te toca está en el Lobby.', url: paths.lobby }
