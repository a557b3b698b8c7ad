import { ComingSection } from '../shared/ComingSection'

export const AdminPricingPage = () => <ComingSection title="Ubicación / Delivery" />
