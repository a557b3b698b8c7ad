/** By what it leaves of the page: what is found while typing must then show above it. */
export const isKeyboardUp = () => (window.visualViewport?.height ?? Infinity) < 500
