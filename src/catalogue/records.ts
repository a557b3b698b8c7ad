import type { WireId } from '@/core/wire'
import type { Product, TierAssignment, TravelPlan } from '@/store/records'

export interface SavedOption {
  /** The id of the stored row, so that the back end keeps it; null for a new option. */
  id: string | null
  name: string
  linked_product_id: string | null
  linked_product_qty: number
  linked_product_unit: string | null
  priceAdjustmentUsdt: number
  priceAdjustmentFires: number
  maxSelection: number
  modifier_stock: string
}

export interface SavedGroup {
  groupName: string
  maxSelection: number
  tracks_stock: boolean
  color: string | null
  options: SavedOption[]
}

export interface ProductLink {
  title: string
  url: string
}

/** A product as the editor sends it. An update changes only the fields that it contains. */
export interface ProductSavePayload {
  sku?: string
  name: string
  description: string
  category_id?: string
  price_usdt: string
  price_fires: string
  product_type: 'product' | 'service'
  is_menu_item: boolean
  is_active: boolean
  has_modifiers: boolean
  accepts_fires: boolean
  image_url: string
  image_urls: string[]
  stock?: number
  /** All groups with all their options: they replace the product's rows. */
  modifierGroups?: SavedGroup[]
  has_calendar: boolean
  default_duration_minutes: string
  conjunto_user_ids: WireId[]
  tier_visibility_affects_pos: boolean
  tier_assignments: TierAssignment[]
  links: ProductLink[]
}

export interface BulkDeleteAnswer {
  deleted_ids?: WireId[]
  /** Products that were sold are archived, as orders still name them. */
  archived_ids?: WireId[]
}

/** One line of a products file, with only the cells that are filled in. */
export interface ProductImportRow {
  id?: WireId
  name?: string
  description?: string
  sku?: string
  product_type?: string
  category_id?: WireId
  category_name?: string
  is_menu_item?: boolean
  is_active?: boolean
  accepts_fires?: boolean
  stock?: number
  min_stock_alert?: number
  price_usdt?: number
  price_fires?: number
  image_url?: string
}

export interface ProductImport {
  products: ProductImportRow[]
  /** What happens to a row whose product the store already has. */
  strategy: 'update' | 'ignore'
}

export interface ImportAnswer {
  stats?: { created?: number; updated?: number; ignored?: number }
}

export interface DuplicateAnswer {
  product?: Product
}

/** A travel plan as the form sends it. */
export interface TravelPlanChange extends TravelPlan {
  /** The departure was called off after its time, so the travellers keep their seats on the new date. */
  keeps_travellers?: boolean
}

export interface CategoryBody {
  name: string
  sort_order: number
}
