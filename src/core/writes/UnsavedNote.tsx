import { UNSAVED } from './useKeptForm'

/** Above the fields of a restored form that has no dialog of its own, or one whose `note` says more. */
export const UnsavedNote = () => <p className="text-note text-coin">{UNSAVED}</p>
