export { useMediaQuery } from '@base-ui/react/unstable-use-media-query'

/**
 * A phone on its side, like the variant `sideways`: an upright one with its keyboard is narrower.
 */
export const SIDEWAYS = '(height < 30rem) and (min-aspect-ratio: 5/3)'
