/*
 * Lays out the editor for one changelog entry: its texts, a switch between the HTML source and its
 * preview, the publishing box and the buttons. The values live in `form` and the preview switch in
 * the parent, so this component keeps no state of its own. Input passes through `form.field`,
 * `form.toggle` or `form.set`, while `save` tells when controls must be closed and what became of
 * the last write.
 */
import { formatCount } from '@/core/format'
import { CleanHtml } from '@/core/screens/CleanHtml'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { FormOf } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { ActionButton } from '../shared/ActionButton'
import { CATEGORIES, SNIPPETS, type valuesOf } from './entryValues'
import type { useEntrySaving } from './useEntrySaving'

/**
 * Shared by the small buttons above the text and the shortcuts.
 */
const SMALL = { look: 'quiet', size: 'small' } as const

/**
 * The preview takes the place of the text area and its shortcuts, but clearing and the character
 * count stay available in both modes. A shortcut appends its snippet at the end of the content,
 * wherever the cursor is. The publishing box and the buttons stand outside `Form`, so its
 * `isClosed` does not reach them: the box and the cancel button are disabled by `save.isClosed`
 * themselves, and `ActionButton` is given `save` and `form`.
 */
export function EntryForm({
  form,
  save,
  isStored,
  isPreview,
  setIsPreview,
  onCancel,
}: {
  /**
   * The shape follows `valuesOf`, so a field added there becomes available here without a second
   * type to maintain.
   */
  form: FormOf<ReturnType<typeof valuesOf>>
  save: ReturnType<typeof useEntrySaving>
  /** Whether a stored entry is being changed. */
  isStored: boolean
  /**
   * Owned by the parent, which returns to the source whenever another entry is opened or editing
   * is cancelled.
   */
  isPreview: boolean
  setIsPreview: (isPreview: boolean) => void
  /**
   * Reachable only while a stored entry is edited, as a new one shows no cancel button. The parent
   * then drops the changes without asking and goes back to an empty entry.
   */
  onCancel: () => void
}) {
  // Both are needed before saving: a title or content of spaces alone trims to nothing and keeps
  // the button disabled. The count below the text uses the untrimmed length, so three spaces show
  // as 3 while the preview still shows its placeholder.
  const { title, content_html } = form.values
  return (
    <Section
      title={isStored ? 'Editar entrada de changelog' : 'Nueva entrada de changelog'}
      action={save.isRunning && <span className="text-note text-soft">Guardando…</span>}
    >
      <Card>
        <Form
          form={form}
          isClosed={save.isClosed}
          className="grid grid-cols-1 gap-4 sm:grid-cols-2"
        >
          <TextField
            label="Título"
            placeholder="Ej: Mejoras en el panel de tiendas"
            className="sm:col-span-2"
            {...form.field('title')}
          />
          <SelectField
            label="Categoría"
            placeholder="Seleccionar..."
            options={CATEGORIES}
            {...form.field('category')}
          />
          <TextField label="Versión" placeholder="Ej: 1.3.8" {...form.field('version')} />
          <div className="grid min-w-0 gap-3 sm:col-span-2">
            <div className="flex flex-wrap items-center gap-2">
              <h3 className="flex-1 font-semibold">Contenido HTML</h3>
              <Button {...SMALL} onClick={() => setIsPreview(!isPreview)}>
                {isPreview ? 'Editar' : 'Vista previa'}
                {isPreview && <span className="sr-only"> el contenido</span>}
              </Button>
              <Button {...SMALL} onClick={() => form.set({ content_html: '' })}>
                Limpiar<span className="sr-only"> el contenido</span>
              </Button>
            </div>
            {isPreview ? (
              <div className="min-h-60 rounded-field border border-line p-4">
                {content_html.trim() ? (
                  <CleanHtml html={content_html} />
                ) : (
                  <p className="text-faint">El contenido aparecerá aquí...</p>
                )}
              </div>
            ) : (
              <>
                <div
                  role="group"
                  aria-label="Atajos rápidos"
                  className="flex flex-wrap items-center gap-2"
                >
                  <span className="text-note text-soft">Atajos rápidos:</span>
                  {Object.entries(SNIPPETS).map(([name, snippet]) => (
                    <Button
                      key={name}
                      {...SMALL}
                      onClick={() => form.set({ content_html: content_html + snippet })}
                    >
                      {name}
                    </Button>
                  ))}
                </div>
                <TextArea
                  label="Contenido HTML"
                  isLabelHidden
                  rows={10}
                  spellCheck={false}
                  style={{ fontFamily: 'monospace' }}
                  placeholder="Escribe el contenido del changelog en HTML (p, h3, ul/li, strong, a, etc.)"
                  {...form.field('content_html')}
                />
              </>
            )}
            <p className="text-note text-faint">{formatCount(content_html.length)} caracteres</p>
          </div>
        </Form>
        <div className="mt-4 grid gap-3">
          <OpenOutcome of={save}>{({ input }) => `La entrada «${input.entry.title}»`}</OpenOutcome>
          <div className="flex flex-wrap items-center gap-3">
            <Checkbox
              label="Publicado"
              className="flex-1"
              disabled={save.isClosed}
              {...form.toggle('is_published')}
            />
            {isStored && (
              <Button look="quiet" disabled={save.isClosed} onClick={onCancel}>
                Cancelar
              </Button>
            )}
            <ActionButton
              of={save}
              form={form}
              whom={null}
              busy={isStored ? 'Actualizando...' : 'Guardando...'}
              disabled={!title.trim() || !content_html.trim()}
            >
              {isStored ? 'Actualizar entrada' : 'Guardar entrada'}
            </ActionButton>
          </div>
        </div>
      </Card>
    </Section>
  )
}
