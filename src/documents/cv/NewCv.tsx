/*
 * Lets the user pick a template and creates a CV from it. A choice runs the write, and its success
 * hands the new CV's id to onCreated. While it runs, the disabled fieldset blocks the buttons
 * inside it, so a second click there can't create another CV.
 */
import type { WireId } from '@/core/wire'
import { Loaded } from '@/ui/lists/Loaded'
import { useCloseRequests } from '@/ui/overlays/layers'
import { PageSpinner, Spinner } from '@/ui/Spinner'
import { CvTemplateGallery } from './CvTemplateGallery'
import { useCreateCv, useCvTemplates } from './queries'
import { ViewHeader } from './ViewHeader'

export function NewCv({
  onBack,
  onCreated,
}: {
  onBack: () => void
  onCreated: (cvId: WireId) => void
}) {
  const read = useCvTemplates()
  const create = useCreateCv(onCreated)
  // Close requests lead to the same place as the header's arrow.
  useCloseRequests(true, onBack)
  return (
    <div className="grid grid-cols-1 gap-4">
      <ViewHeader title="Elige una plantilla" onBack={onBack}>
        {create.isRunning && <Spinner label="Creando tu CV" className="text-accent" />}
      </ViewHeader>
      <Loaded read={read} failure="No pudimos leer las plantillas" skeleton={<PageSpinner />}>
        {(templates) => (
          <fieldset disabled={create.isRunning} className="min-w-0 disabled:opacity-60">
            <CvTemplateGallery templates={templates} onSelect={(id) => void create.run(id)} />
          </fieldset>
        )}
      </Loaded>
    </div>
  )
}
