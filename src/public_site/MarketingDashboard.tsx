/*
 * Frames the marketing tabs with a menu that is a fixed column on wide screens and a dialog on
 * narrow ones. One state value, the active entry, decides the heading, the marked menu button and
 * the mounted tab. The expenses provider sits above the tab, so it stays mounted while tabs come
 * and go.
 */
import { CalendarDays, LayoutDashboard, Menu, ReceiptText, Store } from 'lucide-react'
import { useState } from 'react'
import { LateDialog } from '@/core/screens/lateDialogs'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import { IconButton } from '@/ui/IconButton'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { ExpenseListTab } from './expenses/ExpenseListTab'
import { ExpenseOverviewTab } from './expenses/ExpenseOverviewTab'
import { ExpenseStoresTab } from './expenses/ExpenseStoresTab'
import { MarketingExpensesProvider } from './expenses/MarketingExpensesProvider'
import { MarketingPlanner } from './MarketingPlanner'

/** Staff who plan for the platform find the saved plan here, all others an empty one. */
function PlannerTab() {
  const { hasRole } = useAuth()
  // One of the three roles is enough to get the saved plan.
  return <MarketingPlanner isBlank={!['ruvo', 'admin', 'mavo'].some(hasRole)} />
}

/**
 * The order here is the order of the menu, and the first entry is the tab shown on arrival. `name`
 * is also the React key, so it must be unique. `Tab` holds a component rather than an element, so
 * it mounts only when chosen.
 */
const ENTRIES = [
  { name: 'Dashboard', Icon: LayoutDashboard, Tab: ExpenseOverviewTab },
  { name: 'Tiendas', Icon: Store, Tab: ExpenseStoresTab },
  { name: 'Gastos', Icon: ReceiptText, Tab: ExpenseListTab },
  { name: 'Planner', Icon: CalendarDays, Tab: PlannerTab },
]
type Entry = (typeof ENTRIES)[number]

const TITLE = 'MERCADEO'
const SUBTITLE = 'Dashboard de Gastos'

/** What one brand spent on marketing, across its stores. Open to everybody. */
export function MarketingDashboard() {
  const [active, setActive] = useState(ENTRIES[0]!)
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  const closeMenu = () => setIsMenuOpen(false)
  const choose = (entry: Entry) => {
    // Asked before setActive, because the switch unmounts the current tab and its unsaved work
    // with it. A refusal leaves both tab and menu as they were. Choosing the active entry again
    // loses nothing, so it skips the question and just closes the menu.
    if (entry !== active && !mayLeave()) return
    setActive(entry)
    closeMenu()
    // The tabs share the window's scroll position, so a new one would otherwise open partway down.
    window.scrollTo({ top: 0 })
  }
  const menu = <Entries active={active} onChoose={choose} />
  return (
    <div className="min-h-dvh [--bar-bottom:0rem] lg:grid lg:grid-cols-[14rem_1fr]">
      <header className="sticky top-0 z-20 flex h-16 items-center gap-2 border-b border-line bg-panel px-2 lg:hidden">
        <IconButton isPlain label="Menú" icon={<Menu />} onClick={() => setIsMenuOpen(true)} />
        <span className="text-section">{TITLE}</span>
      </header>
      <aside className="sticky top-0 h-dvh border-r border-line bg-panel p-3 max-lg:hidden">
        <div className="px-3 pt-3 pb-5">
          <div className="text-title">{TITLE}</div>
          <div className="text-note text-soft">{SUBTITLE}</div>
        </div>
        {menu}
      </aside>
      <MountOnOpen isOpen={isMenuOpen} onClose={closeMenu}>
        <LateDialog
          side="left"
          isOpen={isMenuOpen}
          title={TITLE}
          note={SUBTITLE}
          onClose={closeMenu}
        >
          {menu}
        </LateDialog>
      </MountOnOpen>
      <main className="mx-auto grid w-full max-w-7xl min-w-0 content-start gap-4 p-4 pb-10 sm:p-6">
        <h1 className="text-title">{active.name}</h1>
        <MarketingExpensesProvider>
          <active.Tab />
        </MarketingExpensesProvider>
      </main>
    </div>
  )
}

/**
 * Marks the current entry for screen readers and for styling at once. The value must be undefined
 * for the others: React writes `false` out as an attribute, and the `aria-[current]` classes match
 * on its presence.
 */
function Entries({ active, onChoose }: { active: Entry; onChoose: (entry: Entry) => void }) {
  return (
    <nav aria-label="Mercadeo" className="grid gap-1">
      {ENTRIES.map((entry) => (
        <button
          key={entry.name}
          type="button"
          aria-current={entry === active ? 'page' : undefined}
          className="flex min-h-11 items-center gap-3 rounded-field px-3 font-semibold text-soft hover:text-ink aria-[current]:tint aria-[current]:text-accent"
          onClick={() => onChoose(entry)}
        >
          <entry.Icon className="size-5" />
          {entry.name}
        </button>
      ))}
    </nav>
  )
}
