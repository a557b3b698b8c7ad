/*
 * Links to the community lobby from a picture banner. The picture and the gradient lie behind the
 * text by a negative z-index, and `isolate` keeps them in front of the link's own background. The
 * gradient keeps the text on the left readable.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import picture from './community.webp'

export const CommunityBanner = () => (
  <Link
    to={paths.communityLobby}
    className="relative isolate grid min-h-24 content-center gap-0.5 py-2 overflow-hidden rounded-card bg-veil px-4 text-white transition-[filter] duration-150 hover:brightness-110"
  >
    <img
      src={picture}
      alt=""
      className="absolute right-[min(0px,100%-22rem)] -z-10 h-full max-w-none"
    />
    <span className="absolute inset-0 -z-10 bg-linear-to-r from-veil from-[8rem] to-transparent to-[13rem]" />
    <span className="text-section">Mi Comunidad</span>
    <span className="max-w-36 text-note text-white/90">
      Ventas de Garaje y Emprendedores locales
    </span>
  </Link>
)
