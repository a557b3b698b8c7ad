/*
 * Lists the content ideas as cards, or a hint to give Bexo another goal when there are none. Using
 * an idea hands the whole record to `onUse`; the tab itself neither changes the agenda nor removes
 * the idea.
 */
import { Lightbulb, Plus } from 'lucide-react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import type { ContentIdea } from '../plannerRecords'

type OnUse = (idea: ContentIdea) => void

export function IdeasTab({ ideas, onUse }: { ideas: ContentIdea[]; onUse: OnUse }) {
  // Returns early so that an empty list shows the hint and not an empty grid.
  if (ideas.length === 0) {
    return (
      <EmptyState icon={<Lightbulb />} title="Sin ideas por ahora">
        Cuéntale otro objetivo a Bexo.
      </EmptyState>
    )
  }
  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(min(18rem,100%),1fr))] gap-4">
      {ideas.map((idea, index) => (
        <IdeaCard key={index} {...{ idea, onUse }} />
      ))}
    </div>
  )
}

/**
 * The title is cut after two lines, so its full text is also in the `title` attribute. `options`
 * is checked with `Array.isArray` because it is optional and may come from the back end; without a
 * list the card keeps an empty `ul`, which still fills the space above the button.
 */
function IdeaCard({ idea, onUse }: { idea: ContentIdea; onUse: OnUse }) {
  const { category, title, options } = idea
  return (
    <Card role="article" className="flex flex-col items-start gap-3">
      <Badge tone="accent">{category}</Badge>
      <h3 title={title} className="line-clamp-2 text-section wrap-anywhere">
        {title}
      </h3>
      <ul className="flex-1 list-disc pl-5 text-soft marker:text-accent">
        {Array.isArray(options) && options.map((option, index) => <li key={index}>{option}</li>)}
      </ul>
      <Button isWide look="quiet" icon={<Plus />} onClick={() => onUse(idea)}>
        Usar en mi Planner
      </Button>
    </Card>
  )
}
