import { useQuery } from '@tanstack/react-query'
import { Skeleton } from '@/ui/Skeleton'
import { drawQr, type QrLevel } from './qr'

/** A text as a QR code, on white: any camera can read that. */
export function QrImage({
  text,
  label,
  size = 200,
  level = 'M',
  meanwhile,
}: {
  text: string
  /** What a screen reader says in place of the picture. */
  label: string
  size?: number
  level?: QrLevel
  /** Shown until the code is drawn, in place of a skeleton. */
  meanwhile?: string
}) {
  const { data, isError } = useQuery({
    queryKey: ['qr', text, size, level],
    queryFn: () => drawQr(text, { width: size * 2, margin: 1, level }),
    staleTime: Infinity,
  })
  if (isError) return <p className="text-note text-bad">No se pudo generar el QR.</p>
  if (!data && meanwhile) return <p className="text-note text-soft">{meanwhile}</p>
  return (
    <div
      className="grid place-items-center rounded-field bg-white p-2"
      style={{ width: size, height: size }}
    >
      {data ? (
        <img src={data} alt={label} className="size-full" />
      ) : (
        <Skeleton className="size-full" />
      )}
    </div>
  )
}
