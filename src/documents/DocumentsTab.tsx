/*
 * Draws the documents tab of a store's dashboard: a card that leads to the CV builder and, below
 * it, the manager of the store's templates. One permission, `access.canManageDocuments`, decides
 * both. Without it the button stays visible but disabled, and a notice takes the place of the
 * manager, which then isn't mounted at all.
 */
import { FileUser } from 'lucide-react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import type { DashboardTabProps } from '@/store/dashboard'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { TabTitle } from '@/ui/TabTitle'
import { DocumentTemplateManager } from './templates/DocumentTemplateManager'

export function DocumentsTab({ dashboard: { store, access } }: DashboardTabProps) {
  // Only the path is passed on to the CV builder, with no store, whereas the template manager is
  // tied to this store by its id and slug.
  const navigate = useNavigate()
  return (
    <div className="grid grid-cols-1 gap-5">
      <TabTitle title="Documentos" />
      <Card className="flex flex-wrap items-center gap-x-6 gap-y-3">
        <div className="grow basis-72">
          <h3 className="text-section">Generador de CV</h3>
          <p className="max-w-2xl text-soft">
            Crea y administra currículums para tus clientes. Los CV generados se guardan en el
            perfil de cada usuario y pueden ser invocados desde tus productos usando el modificador{' '}
            <code className="text-accent">#nuevocur</code>.
          </p>
        </div>
        <Button
          look="quiet"
          icon={<FileUser />}
          disabled={!access.canManageDocuments}
          onClick={() => navigate(paths.cvBuilder)}
        >
          Generar CV
        </Button>
      </Card>
      {access.canManageDocuments ? (
        <DocumentTemplateManager storeId={store.id} slug={store.slug} />
      ) : (
        <Notice>
          Tienes acceso de lectura a documentos, pero no permisos para administrar plantillas.
        </Notice>
      )}
    </div>
  )
}
