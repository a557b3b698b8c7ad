import { Spinner } from '@/ui/Spinner'

/** Says what is on its way, in the place where it will stand. */
export const LoadingNote = ({ children }: { children: string }) => (
  <p role="status" className="flex items-center justify-center gap-2 py-6 text-soft">
    <Spinner className="size-5" />
    {children}
  </p>
)
