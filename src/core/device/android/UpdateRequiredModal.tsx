/*
 * Draws the dialog that demands an update from the version details its parent passes, and keeps no
 * state. The dialog is given no close handler and is open for as long as it is rendered.
 */
import { Download } from 'lucide-react'
import type { AppVersionInfo } from '@/core/net/http'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/overlays/Dialog'
import { DEFAULT_DOWNLOAD_URL, openOutside } from '../nativeShell'

/**
 * A missing or empty value shows as a dash, so the row keeps its place.
 */
const Row = ({ label, value }: { label: string; value?: string }) => (
  <div className="flex justify-between gap-4 px-4 py-3">
    <dt className="text-soft">{label}</dt>
    <dd className="font-semibold">{value || '—'}</dd>
  </div>
)

/**
 * Asks for an update, and can't be closed: the back end no longer accepts the installed version.
 */
export function UpdateRequiredModal({ update }: { update: AppVersionInfo }) {
  // Without a `minVersion` its row is left out. Without a `downloadUrl` the button opens the
  // default address, and no address is printed below it.
  const { currentVersion, latestVersion, minVersion, downloadUrl } = update
  return (
    <Dialog isOpen title="Actualización obligatoria">
      <div className="grid gap-4">
        <p className="text-soft">Debes actualizar para continuar usando la app.</p>
        <dl className="divide-y divide-line rounded-field bg-raised">
          <Row label="Tu versión" value={currentVersion} />
          <Row label="Última versión" value={latestVersion} />
          {minVersion && <Row label="Mínima requerida" value={minVersion} />}
        </dl>
        <Button
          isWide
          icon={<Download />}
          onClick={() => void openOutside(downloadUrl || DEFAULT_DOWNLOAD_URL)}
        >
          Actualizar ahora
        </Button>
        {downloadUrl && <p className="text-note break-all text-faint">{downloadUrl}</p>}
      </div>
    </Dialog>
  )
}
