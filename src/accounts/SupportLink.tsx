import { SUPPORT_URL } from '@/core/settings'

/** Stands wherever somebody is sent to support. A site that names no place for it has its answers. */
export const SupportLink = ({ children = 'Contacta a soporte' }: { children?: string }) => (
  <a href={SUPPORT_URL || '/support'} className="font-semibold underline">
    {children}
  </a>
)
