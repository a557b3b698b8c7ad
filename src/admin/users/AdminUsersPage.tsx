import { ComingSection } from '../shared/ComingSection'

export const AdminUsersPage = () => <ComingSection title="Gestión de Usuarios" />
