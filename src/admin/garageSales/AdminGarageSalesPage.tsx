/*
 * Switches between the moderation queue, the communities and the forbidden words. Only the chosen
 * panel is mounted, so each change of tab mounts it anew, and its query, whose staleTime is 0,
 * reads again.
 */
import { useState } from 'react'
import { Tabs } from '@/ui/Tabs'
import { SectionHead } from '../shared/SectionHead'
import { Communities } from './Communities'
import { ForbiddenWords } from './ForbiddenWords'
import { ModerationQueue } from './ModerationQueue'

/**
 * The const assertion keeps each value a literal type, from which the tab state below gets its
 * union.
 */
const TABS = [
  { value: 'queue', label: 'Cola de Moderación' },
  { value: 'communities', label: 'Comunidades' },
  { value: 'words', label: 'Palabras Prohibidas' },
] as const

/** Decides what neighbours may sell each other, and in which communities. */
export function AdminGarageSalesPage() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('queue')
  return (
    <>
      <SectionHead title="Administración - Ventas de Garaje" />
      <Tabs label="Ventas de garaje" tabs={TABS} value={tab} onChange={setTab}>
        {tab === 'queue' && <ModerationQueue />}
        {tab === 'communities' && <Communities />}
        {tab === 'words' && <ForbiddenWords />}
      </Tabs>
    </>
  )
}
