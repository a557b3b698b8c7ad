/** Instructions, step by step. */
export function Steps({ steps }: { steps: readonly string[] }) {
  // Each text is also its React key, so no two may be equal; the number before it is the index
  // plus one.
  return (
    <div className="flex gap-3 rounded-field border border-line bg-raised p-4">
      <span aria-hidden>💡</span>
      <div>
        <div className="font-semibold">Pasos:</div>
        <ol className="text-soft">
          {steps.map((step, index) => (
            <li key={step}>
              {index + 1}. {step}
            </li>
          ))}
        </ol>
      </div>
    </div>
  )
}
