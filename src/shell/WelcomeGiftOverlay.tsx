/**
 * Renders nothing and takes no props, so mounting it shows nothing.
 */
export const WelcomeGiftOverlay = () => null
