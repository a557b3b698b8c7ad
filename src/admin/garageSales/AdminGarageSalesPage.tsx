import { ComingSection } from '../shared/ComingSection'

export const AdminGarageSalesPage = () => (
  <ComingSection title="Administración - Ventas de Garaje" />
)
