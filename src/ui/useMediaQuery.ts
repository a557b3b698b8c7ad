export { useMediaQuery } from '@base-ui/react/unstable-use-media-query'

/** A phone on its side, as the variant `sideways`: upright, its keyboard leaves a page as low as that. */
export const SIDEWAYS = '(height < 30rem) and (min-aspect-ratio: 5/3)'
