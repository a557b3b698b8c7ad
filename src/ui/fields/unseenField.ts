/** For the real field of a drawn control: it covers the drawing, which is `relative`, invisibly. */
export const unseenField = 'absolute inset-0 size-full opacity-0'

/** The same for a drawing with text. It covers only the empty left edge: the text is a label. */
export const unseenFieldBesideWords = 'absolute inset-y-0 left-0 h-full w-3 opacity-0'
