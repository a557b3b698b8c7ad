import { ComingSection } from '../shared/ComingSection'

export const AdminKycPage = () => <ComingSection title="Verificaciones KYC" />
