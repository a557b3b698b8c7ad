import { ComingSection } from '../shared/ComingSection'

export const FireRequestsPage = () => <ComingSection title="Solicitudes de Fuegos" />
