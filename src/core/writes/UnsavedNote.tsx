import { UNSAVED } from './useKeptForm'

/** Stands above the fields of a restored form, unless its dialog says this in its `note`. */
export const UnsavedNote = () => <p className="text-note text-coin">{UNSAVED}</p>
