import { Card } from '@/ui/Card'
import { RideCreateForm } from './RideCreateForm'

export const TransportPage = () => (
  <div className="mx-auto grid w-full max-w-3xl grid-cols-1 gap-4">
    <h1 className="text-title">Transporte</h1>
    <Card>
      <h2 className="sr-only">Personas</h2>
      <RideCreateForm />
    </Card>
  </div>
)
