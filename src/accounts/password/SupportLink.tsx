import { SUPPORT_URL } from '@/core/settings'

/** Plain words where the site names no place for help. */
export const SupportLink = () =>
  SUPPORT_URL ? (
    <a href={SUPPORT_URL} className="font-semibold underline">
      Contacta a soporte
    </a>
  ) : (
    'Contacta a soporte'
  )
