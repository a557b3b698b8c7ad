import { LoaderPinwheel, Spade, GalleryHorizontalEnd } from 'lucide-react'
import { paths } from '@/core/links/paths'

/** Games without a poster, by the id under which the back end may offer them with one. */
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
