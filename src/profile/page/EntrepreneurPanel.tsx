/*
 * A plain card that presents the garage sales panel and links to it; it takes no props and checks
 * no role, so whoever renders it decides which users see it.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'

export const EntrepreneurPanel = () => (
  <Card className="grid grid-cols-[1fr_auto] items-center gap-x-3 gap-y-1 max-[15rem]:grid-cols-1">
    <h2 className="text-section">Panel de Emprendedor</h2>
    <Link
      to={paths.garageSales}
      className={cx(buttonClass({ look: 'quiet', size: 'small' }), 'sm:row-span-2')}
    >
      Ir a mi Panel
    </Link>
    <p className="text-note text-soft min-[15rem]:max-sm:col-span-2">
      Gestiona tus ventas de garaje, productos usados y emprendimientos locales en tu comunidad.
    </p>
  </Card>
)
