export { useMediaQuery } from '@base-ui/react/unstable-use-media-query'
