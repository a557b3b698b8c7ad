import { ComingSection } from '../shared/ComingSection'

export const RedemptionsPage = () => <ComingSection title="Canjes de Fuegos" />
