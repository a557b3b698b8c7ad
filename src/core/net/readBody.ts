/** Kept on the answer itself: the page shell may have read it, and shares no module with us. */
type Answer = Response & { bodyAsRead?: Promise<unknown> }

function parse(text: string): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return text
  }
}

/** An answer's JSON, else its text. It is read once, however often it is asked for. */
export const readBody = (answer: Answer) => (answer.bodyAsRead ??= answer.text().then(parse))
