import { MarketingPlanner } from '@/public_site/MarketingPlanner'
import { SectionHead } from '../shared/SectionHead'

export const AdminMarketingPage = () => (
  <>
    <SectionHead title="Marketing Command Center" />
    <MarketingPlanner />
  </>
)
