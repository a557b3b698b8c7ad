/**
 * Fills the track to `percent` of its width, capped at full by CSS, and announces the rounded
 * value.
 */
export const ProgressBar = ({ label, percent }: { label: string; percent: number }) => (
  <div
    role="progressbar"
    aria-label={label}
    aria-valuenow={Math.round(percent)}
    className="my-2 h-2 overflow-hidden rounded-full bg-line"
  >
    <div className="h-full max-w-full rounded-full bg-accent" style={{ width: `${percent}%` }} />
  </div>
)
