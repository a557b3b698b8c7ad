/*
 * Offers the privacy policy and the deletion of the account. The typed confirmation, the check of
 * it and the request itself all live in `deletion`; the component shows them and passes typing and
 * submitting back. The policy opens in a new tab, so the page with its half-typed confirmation
 * stays as it is.
 */
import { ExternalLink, Trash2 } from 'lucide-react'
import { useId } from 'react'
import { Button, buttonClass } from '@/ui/Button'
import { inputClass } from '@/ui/fields/Field'
import { BOX, EnterForm, Intro } from './parts'
import { type Deletion, DELETION_WORD } from './useDeletion'

/**
 * The danger button is enabled only while `deletion.isConfirmed` holds, which the hook works out.
 * `deletion.loss` is an optional extra warning and takes no space when it is empty.
 */
export function PrivacyTab({ deletion }: { deletion: Deletion }) {
  // Ties the label to the bare input below through `htmlFor` and `id`. A generated id can't clash
  // with another field on the page, as a fixed one could.
  const id = useId()
  return (
    <div className="grid gap-4">
      <div className={BOX}>
        <Intro title="Privacidad y control de cuenta">
          Desde aquí puedes consultar la política de privacidad pública de TarvoQOR y solicitar la
          eliminación de tu cuenta.
        </Intro>
        <a
          href="/privacy-policy.html"
          target="_blank"
          rel="noopener noreferrer"
          className={buttonClass({ look: 'quiet' })}
        >
          <ExternalLink />
          Ver Política de Privacidad
        </a>
      </div>
      <EnterForm
        onSend={deletion.run}
        className="grid gap-3 rounded-card border border-bad/40 bg-bad/5 p-4 [&_h3]:text-bad"
      >
        <Intro title="Zona sensible: eliminar cuenta">
          Esta acción desactiva tu cuenta, cierra tus sesiones activas y anonimiza tus datos de
          acceso. El historial operativo puede conservarse por integridad del sistema.
        </Intro>
        {deletion.loss && <p className="font-semibold">{deletion.loss}</p>}
        <div className="grid gap-1.5">
          <label htmlFor={id} className="text-note font-medium text-soft">
            Escribe <b className="text-ink">{DELETION_WORD}</b> para confirmar
          </label>
          <input
            id={id}
            placeholder={DELETION_WORD}
            autoComplete="off"
            autoCapitalize="characters"
            className={inputClass}
            value={deletion.text}
            onChange={(event) => deletion.setText(event.target.value)}
          />
        </div>
        <Button
          type="submit"
          look="danger"
          icon={<Trash2 />}
          isBusy={deletion.isRunning}
          disabled={!deletion.isConfirmed}
        >
          {deletion.isRunning ? 'Eliminando cuenta...' : 'Eliminar mi cuenta'}
        </Button>
      </EnterForm>
    </div>
  )
}
