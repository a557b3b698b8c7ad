import { MarketingPlanner } from './MarketingPlanner'

export function PlannerPage() {
  return (
    <div className="grid gap-6">
      <header>
        <h1 className="text-title">Mi Planificador de Marketing</h1>
        <p className="mt-1 text-soft">Organiza tus publicaciones, retos e ideas de contenido.</p>
      </header>
      {/* Without a frame on phones: there is no room for cards inside a card. */}
      <div className="min-w-0 border-line max-sm:border-t max-sm:pt-5 sm:rounded-card sm:border sm:bg-panel/40 sm:p-6">
        <MarketingPlanner />
      </div>
    </div>
  )
}
