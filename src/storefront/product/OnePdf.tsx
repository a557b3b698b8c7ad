/** A document is made once for its line, however many units of it are paid. */
export const OnePdf = ({ units }: { units: number }) =>
  units > 1 && (
    <p className="basis-full text-note text-coin">Un solo PDF para las {units} unidades</p>
  )
