import { Spinner } from '@/ui/Spinner'

/** Says what is being loaded, in the place where it will appear. */
export const LoadingNote = ({ children }: { children: string }) => (
  <p role="status" className="flex items-center justify-center gap-2 py-6 text-soft">
    <Spinner className="size-5" />
    {children}
  </p>
)
