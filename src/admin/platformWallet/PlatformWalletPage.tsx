import { ComingSection } from '../shared/ComingSection'

export const PlatformWalletPage = () => <ComingSection title="Billetera TarvoQOR" />
