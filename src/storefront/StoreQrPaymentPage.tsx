import { Unbuilt } from '@/ui/Unbuilt'

export const StoreQrPaymentPage = () => (
  <Unbuilt title={<h1 className="text-title">Muy pronto</h1>} />
)
