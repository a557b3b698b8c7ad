import { ComingSection } from '../shared/ComingSection'

export const AdminPlacesPage = () => <ComingSection title="Lugares" />
