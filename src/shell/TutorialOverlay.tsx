/**
 * Renders nothing and takes no props, so mounting it adds no markup.
 */
export const TutorialOverlay = () => null
