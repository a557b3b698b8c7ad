/** Says that a document is made once for its line, whatever the quantity. */
export const OnePdf = ({ units }: { units: number }) =>
  units > 1 && (
    <p className="basis-full text-note text-coin">Un solo PDF para las {units} unidades</p>
  )
