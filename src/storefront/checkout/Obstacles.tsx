import { Notice } from '@/ui/Badge'

/** What a store would refuse, said before anybody sends it money. */
export const Obstacles = ({ obstacles }: { obstacles: readonly string[] }) =>
  obstacles.length > 0 && (
    <div role="alert">
      <Notice tone="bad" title="Este pedido no se puede enviar así">
        {obstacles.map((text) => (
          <p key={text}>{text}</p>
        ))}
      </Notice>
    </div>
  )
