import { ComingSection } from '../shared/ComingSection'

export const WelcomeAdminPage = () => <ComingSection title="Bienvenida" />
