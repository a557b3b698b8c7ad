/**
 * Keeps a canvas as sharp as the screen, also when its size changes; one draws in layout pixels.
 * `onSize` gets each new size before the next frame, because a resized canvas is empty. `finest` is
 * the most canvas pixels for each layout pixel: a cheap phone can't fill all that its screen has.
 */
export function fitCanvas(
  canvas: HTMLCanvasElement,
  onSize: (width: number, height: number) => void,
  finest = 2,
): () => void {
  let known = ''
  const fit = () => {
    const [width, height] = [Math.max(1, canvas.clientWidth), Math.max(1, canvas.clientHeight)]
    const ratio = Math.min(finest, Math.max(1, window.devicePixelRatio || 1))
    const size = `${width} ${height} ${ratio}`
    if (size === known) return
    known = size
    canvas.width = Math.floor(width * ratio)
    canvas.height = Math.floor(height * ratio)
    canvas.getContext('2d')?.scale(ratio, ratio)
    onSize(width, height)
  }
  fit()
  // The window's `resize` is no use here: a phone sends it whenever its address bar slides away.
  const watcher = new ResizeObserver(fit)
  watcher.observe(canvas)
  return () => watcher.disconnect()
}
