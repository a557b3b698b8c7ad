/*
 * Edits one list of a CV, with fields, names and layout taken from ENTRY_KINDS. The entries aren't
 * copied into state here: each change goes up through editList as a function of the newest data,
 * and the result comes back as the entries prop. An entry is known only by its position.
 */
import { Plus, Trash2 } from 'lucide-react'
import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { skillOf } from '../cvRecords'
import { Boxes, type Texts } from './Boxes'
import { type EditCv, ENTRY_KINDS, type ListId } from './questions'

type Stored = Texts | string

/**
 * A skill stored as "Excel" becomes { name: "Excel", level: "intermediate" }, so its first edit
 * stores it as an object. The cast holds for the other lists because CvData allows bare strings
 * only in skills.
 */
const textsOf = (id: ListId, entry: Stored): Texts =>
  id === 'skills' ? skillOf(entry) : (entry as Texts)

/**
 * The change gets the list as it is when applied, not as it was drawn. A missing list counts as
 * empty, and the rest of the CV is carried over.
 */
const editList = (onChange: EditCv, id: ListId, change: (entries: Stored[]) => Stored[]) =>
  onChange((data) => ({ ...data, [id]: change(data[id] ?? []) }))

/** The jobs, studies or skills of a CV. A typed letter redraws only its own field. */
export function Entries({
  id,
  entries,
  onChange,
}: {
  id: ListId
  entries: Stored[] | undefined
  onChange: EditCv
}) {
  const list = useRef<HTMLDivElement>(null)
  const { add, boxes } = ENTRY_KINDS[id]
  const append = () => {
    // A new skill starts as { name: "", level: "intermediate" }; boxes without a start value begin
    // empty.
    const blank = Object.fromEntries(boxes.map(({ key, start }) => [key, start ?? '']))
    // Drawn at once, because the next line looks for the new entry in the page. With an ordinary
    // update the last child could still be the previous entry.
    flushSync(() => editList(onChange, id, (now) => [...now, blank]))
    list.current?.lastElementChild?.querySelector('input')?.focus()
  }
  return (
    <>
      <div ref={list} className="grid grid-cols-1 gap-3 empty:hidden">
        {entries?.map((entry, place) => (
          // oxlint-disable-next-line react/no-array-index-key -- an entry has no id, and no state
          <Entry key={place} {...{ id, entry, place, onChange }} count={entries.length} />
        ))}
      </div>
      <Button look="quiet" icon={<Plus />} onClick={append}>
        {add}
      </Button>
    </>
  )
}

function Entry({
  id,
  entry,
  place,
  count,
  onChange,
}: {
  id: ListId
  entry: Stored
  place: number
  count: number
  onChange: EditCv
}) {
  const { name, boxes, isLine } = ENTRY_KINDS[id]
  const title = `${name} ${place + 1}`
  // The array is copied, never changed in place; with() throws a RangeError if the place no longer
  // exists.
  const onType = (key: string, text: string) =>
    editList(onChange, id, (now) => now.with(place, { ...textsOf(id, now[place]!), [key]: text }))
  const fields = <Boxes {...{ boxes, onType }} texts={textsOf(id, entry)} isLabelHidden={isLine} />
  const remove = (
    <IconButton
      isPlain
      value={count}
      label={`Quitar ${title.toLowerCase()}`}
      icon={<Trash2 />}
      onClick={() => editList(onChange, id, (now) => now.toSpliced(place, 1))}
    />
  )
  return (
    <div role="group" aria-label={title} className="border-t border-line">
      {isLine ? (
        <div className="flex items-start gap-1 pt-3">
          <div className="grid flex-1 grid-cols-2 gap-2">{fields}</div>
          {remove}
        </div>
      ) : (
        <>
          <div className="flex items-center justify-between pt-1">
            <h3 className="font-semibold">{title}</h3>
            {remove}
          </div>
          <div className="grid grid-cols-2 gap-3 pb-1">{fields}</div>
        </>
      )}
    </div>
  )
}
