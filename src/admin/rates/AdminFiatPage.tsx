import { ComingSection } from '../shared/ComingSection'

export const AdminFiatPage = () => <ComingSection title="FIAT / Tasas y Operaciones" />
