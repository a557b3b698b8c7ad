/** The body is kept on the answer: the page shell may have read it, and shares no module. */
type Answer = Response & { bodyAsRead?: Promise<unknown> }

function parse(text: string): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return text
  }
}

/** Reads a body piece by piece: `text()` takes half as long again for a list of megabytes. */
async function textOf({ body }: Response): Promise<string> {
  const pieces = body?.getReader()
  const decoder = new TextDecoder()
  let text = ''
  for (;;) {
    const piece = await pieces?.read()
    if (!piece?.value) return text + decoder.decode()
    text += decoder.decode(piece.value, { stream: true })
  }
}

/** An answer's JSON, else its text. The body is read once, however often this is called. */
export const readBody = (answer: Answer) => (answer.bodyAsRead ??= textOf(answer).then(parse))
