import { Unbuilt } from '@/ui/Unbuilt'

export const StorefrontPage = () => <Unbuilt title={<h1 className="text-title">Muy pronto</h1>} />
