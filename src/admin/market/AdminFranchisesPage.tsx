/*
 * Sets up the shared group page for franchises with its texts, two facts for each card and the
 * editor. A missing status reads as active, and the count of branches goes through toNumber before
 * it is shown.
 */
import { toNumber } from '@/core/numbers'
import { lazyPart } from '@/core/screens/lazyPart'
import { MarketGroups } from './MarketGroups'

/**
 * The dynamic import keeps the editor out of the code that this page loads at first.
 */
const FranchiseEditorModal = lazyPart(() =>
  import('./FranchiseEditorModal').then((m) => m.FranchiseEditorModal),
)

/** The brands whose branches the market shows together. */
export const AdminFranchisesPage = () => (
  <MarketGroups
    kind="franchises"
    title="Franquicias"
    newOne="Crear franquicia"
    failure="No pudimos cargar las franquicias"
    empty="No hay franquicias configuradas."
    factsOf={({ status, store_count }) => [
      `Estado: ${status ?? 'active'}`,
      `Sucursales: ${toNumber(store_count)}`,
    ]}
    Editor={FranchiseEditorModal}
  />
)
