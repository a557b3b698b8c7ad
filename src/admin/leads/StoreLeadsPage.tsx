import { ComingSection } from '../shared/ComingSection'

export const StoreLeadsPage = () => <ComingSection title="Leads de Tiendas" />
