import { Unbuilt } from '@/ui/Unbuilt'

export const RuvoInfoPage = () => <Unbuilt title={<h1 className="text-title">Muy pronto</h1>} />
