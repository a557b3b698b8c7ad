import { ComingSection } from '../shared/ComingSection'

export const AdminStatsPage = () => <ComingSection title="Panel de Administración" />
