import { ComingSection } from '../shared/ComingSection'

export const AdminFranchisesPage = () => <ComingSection title="Franquicias" />
