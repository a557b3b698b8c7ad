import { ComingSection } from '../shared/ComingSection'

export const AdminReferralsPage = () => <ComingSection title="Sistema de referidos" />
