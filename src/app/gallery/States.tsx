/*
 * Renders a badge in each listed tone, and one warning notice.
 */
import { Badge, Notice, type Tone } from '@/ui/Badge'
import { Section } from '@/ui/Card'

/**
 * The type rejects a misspelt tone, but a tone added to it must be listed here by hand.
 */
const TONES: Tone[] = ['neutral', 'accent', 'good', 'warning', 'bad', 'special']

export function States() {
  return (
    <Section title="Estados">
      <div className="flex flex-wrap gap-2">
        {TONES.map((tone) => (
          <Badge key={tone} tone={tone}>
            {tone}
          </Badge>
        ))}
      </div>
      <Notice tone="warning" title="Confirma los detalles">
        Esta acción no se puede deshacer.
      </Notice>
    </Section>
  )
}
