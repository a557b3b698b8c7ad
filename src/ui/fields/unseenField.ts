/**
 * The real field of a drawn control: it lies unseen over the drawing, which is `relative` and holds it,
 * and takes the press itself.
 */
export const unseenField = 'absolute inset-0 size-full opacity-0'

/** The same on a drawing with words: over its empty left edge, as the words take presses themselves. */
export const unseenFieldBesideWords = 'absolute inset-y-0 left-0 h-full w-3 opacity-0'
