import { Unbuilt } from '@/ui/Unbuilt'

export const TransportPaymentPage = () => (
  <Unbuilt title={<h1 className="text-title">Muy pronto</h1>} />
)
