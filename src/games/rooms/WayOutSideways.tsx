import { ArrowLeft } from 'lucide-react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { IconButton } from '@/ui/IconButton'

/** The way back to the games on a phone held sideways, which shows no navigation. */
export function WayOutSideways() {
  const navigate = useNavigate()
  return (
    <span className="hidden sideways:block">
      <IconButton
        label="Volver a los juegos"
        icon={<ArrowLeft />}
        onClick={() => void navigate(paths.games)}
      />
    </span>
  )
}
