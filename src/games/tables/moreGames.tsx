import { LoaderPinwheel, Spade, GalleryHorizontalEnd } from 'lucide-react'
import { paths } from '@/core/links/paths'

/**
 * Games that are listed without a poster. The back end may offer one with the same id and a poster.
 */
export const MORE_GAMES = [
  {
    id: 'caida',
    title: 'Caída',
    note: 'Cartas españolas, de 2 a 4 jugadores',
    icon: <GalleryHorizontalEnd className="text-good" />,
    to: paths.caida,
  },
  {
    id: 'poker',
    title: 'Póker',
    note: "Texas Hold'em en mesas de hasta 9",
    icon: <Spade className="text-special" />,
    to: paths.poker,
  },
  {
    id: 'roulette',
    title: 'Ruleta',
    note: 'Ruleta europea, con un solo cero',
    icon: <LoaderPinwheel className="text-bad" />,
    to: paths.roulette,
  },
]
