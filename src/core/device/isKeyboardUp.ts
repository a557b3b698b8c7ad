/** Whether a phone's keyboard covers half the page: search results then show above the field. */
export const isKeyboardUp = () => (window.visualViewport?.height ?? Infinity) < 500
