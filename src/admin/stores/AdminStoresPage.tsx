import { ComingSection } from '../shared/ComingSection'

export const AdminStoresPage = () => <ComingSection title="Gestión de Tiendas" />
