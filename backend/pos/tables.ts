import type { Request } from 'express'
import { sameId, type WireId } from '@/core/wire'
import type { TableSave, TableTab, TableTabSummary } from '@/pos/tillRecords'
import { hasPosAccess } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'

interface StoredTab extends TableTab, TableTabSummary {
  store_id: string
  version: number
}

export interface TablesState {
  tableTabs: StoredTab[]
}

declare module '../server/world.ts' {
  interface World extends TablesState {}
}

/** The first table has been cleared, and the second is having breakfast. */
export const tablesState = (): TablesState => ({
  tableTabs: [
    {
      store_id: STORES.espiga.id,
      table_label: 'Mesa 1',
      cart_items: [],
      total_usdt: 0,
      version: 2,
    },
    {
      store_id: STORES.espiga.id,
      table_label: 'Mesa 2',
      cart_items: [
        {
          id: 'espiga-golfeado',
          name: 'Golfeado',
          price_usdt: 1.2,
          accepts_fires: true,
          quantity: 2,
          modifiers: [],
        },
        {
          id: 'espiga-parchita',
          name: 'Jugo de parchita',
          price_usdt: 1.75,
          accepts_fires: true,
          quantity: 1,
          modifiers: [],
        },
      ],
      total_usdt: 4.15,
      version: 2,
    },
  ],
})

const tabAt = ({ tableTabs }: World, storeId: WireId, label?: string) =>
  tableTabs.find((tab) => sameId(tab.store_id, storeId) && tab.table_label === label)

/** What a table's guests have ordered so far. */
export const orderedAtTable = (...table: Parameters<typeof tabAt>) =>
  tabAt(...table)?.cart_items ?? []

export const versionOfTable = (...table: Parameters<typeof tabAt>) => tabAt(...table)?.version

/** The open accounts of a restaurant's tables. Of two devices that save one, the second is refused. */
export const tables: Family = {
  state: tablesState,
  routes(router, backend) {
    const { world } = backend
    const tabsOf = (req: Request<{ id: string }>) => {
      backend.staffOf(req, req.params.id, hasPosAccess)
      return world.tableTabs.filter(({ store_id }) => store_id === req.params.id)
    }
    const askedTab = (req: Request<{ id: string; label: string }>) =>
      tabsOf(req).find(({ table_label }) => table_label === req.params.label)

    router.get('/store/:id/tables', (req, res) => {
      res.json(
        tabsOf(req).map(({ table_label, total_usdt, version }): TableTabSummary => ({
          table_label,
          total_usdt,
          version,
        })),
      )
    })

    router.get('/store/:id/tables/:label', (req, res) => {
      res.json(askedTab(req) ?? refuse(404, 'La mesa no tiene cuenta'))
    })

    router.put('/store/:id/tables/:label', (req, res) => {
      const { cart_items, total_usdt, previous_version } = req.body as TableSave
      const known = askedTab(req)
      const current = known?.version ?? 1
      if ((previous_version ?? 1) !== current) return refuse(409, 'La mesa cambió')
      const tab = {
        store_id: req.params.id,
        table_label: req.params.label,
        cart_items,
        total_usdt,
        version: current + 1,
      }
      world.tableTabs = [...world.tableTabs.filter((one) => one !== known), tab]
      res.json({ version: tab.version, total_usdt })
    })
  },
}
