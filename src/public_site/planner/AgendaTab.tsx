/*
 * Shows the weekly agenda with three totals above it and a form that asks Bexo for a plan. The tab
 * holds no tasks of its own: it renders the list it is given and hands each edit up through
 * `onChange` as a function from the old list to the new one. A task has no id, so its position in
 * the array is what ticking and deleting go by. The goal text and the request state come in as
 * `goal`, and the figures come ready-made.
 */
import {
  CalendarDays,
  CircleCheck,
  ListTodo,
  Plus,
  Sparkles,
  Trash2,
  TrendingUp,
} from 'lucide-react'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { IconButton } from '@/ui/IconButton'
import type { PlannerTask } from '../plannerRecords'
import { IconStat } from './IconStat'
import type { PlanFigures } from './plan'
import { NEW_TASK } from './samples'
import type { Goal } from './useGoal'

interface AgendaProps {
  tasks: PlannerTask[]
  /**
   * Takes a function instead of a finished list, so an edit applies to the list the owner holds at
   * that moment. The function must return a new array and leave the old one as it was, which is
   * why `toSpliced`, `with` and spreading are used here.
   */
  onChange: (change: (tasks: PlannerTask[]) => PlannerTask[]) => void
}

/**
 * `figures` and `goal` are taken out by name, and the remaining props, `tasks` and `onChange`,
 * pass on to `Agenda` together. A prop added to `AgendaProps` therefore reaches `Agenda` without a
 * change here.
 */
export function AgendaTab({
  figures,
  goal,
  ...agenda
}: AgendaProps & { figures: PlanFigures; goal: Goal }) {
  return (
    <>
      <div className="grid grid-cols-3 gap-2 sm:gap-4">
        <IconStat icon={<ListTodo />} label="Tareas Totales" value={figures.tasksTotal} />
        <IconStat icon={<CircleCheck />} label="Completadas" value={figures.tasksDone} />
        <IconStat icon={<TrendingUp />} label="Progreso" value={`${figures.tasksRate}%`} />
      </div>
      <GoalCard goal={goal} />
      <Agenda {...agenda} />
    </>
  )
}

/**
 * A controlled form over `goal`: each keystroke goes to `goal.setText`, and the field shows
 * `goal.text` again. Emptying the field after a successful plan is thus done in `useGoal`, not
 * here.
 */
function GoalCard({ goal }: { goal: Goal }) {
  return (
    <Card className="glow grid gap-3">
      <h3 className="flex items-center gap-2 text-section">
        <Sparkles className="size-5 text-accent" />
        Bexo AI Planner
      </h3>
      <form
        className="flex gap-3 max-sm:flex-col"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page, losing
          // edits that aren't stored yet.
          event.preventDefault()
          // Needs no check of the text first: `generate` refuses a blank goal with a notice and
          // asks `mayReplace` before it sends anything.
          goal.generate()
        }}
      >
        <TextField
          label="Tu objetivo"
          isLabelHidden
          placeholder="Ej: Plan para vender más joyas en San Valentín..."
          className="flex-1"
          value={goal.text}
          onChange={goal.setText}
        />
        <Button type="submit" look="quiet" icon={<Sparkles />} isBusy={goal.isGenerating}>
          {goal.isGenerating ? 'Generando...' : 'Magia Bexo'}
        </Button>
      </form>
      <p className="text-note text-soft">
        Bexo completará tu agenda semanal y te dará nuevas ideas basadas en tu objetivo.
      </p>
    </Card>
  )
}

function Agenda({ tasks, onChange }: AgendaProps) {
  // Deletes by position after the user confirms; declining leaves the list untouched. With three
  // tasks, `remove(1)` drops the second, and the third moves up to index 1.
  const remove = (index: number) => {
    if (window.confirm('¿Eliminar esta tarea?')) onChange((all) => all.toSpliced(index, 1))
  }
  return (
    <section className="@container rounded-card border border-line bg-panel">
      <div className="flex items-center justify-between py-2 pr-2 pl-4">
        <h3 className="text-section">Agenda Semanal</h3>
        <IconButton
          label="Agregar tarea"
          icon={<Plus />}
          onClick={() => onChange((all) => [...all, NEW_TASK])}
        />
      </div>
      {tasks.length === 0 ? (
        <EmptyState icon={<CalendarDays />} title="Tu agenda está vacía">
          Agrega una tarea, usa una idea del banco o cuéntale tu objetivo a Bexo.
        </EmptyState>
      ) : (
        <table aria-label="Agenda Semanal" className="w-full @max-2xl:block">
          <thead className="text-left text-note text-soft @max-2xl:hidden">
            <tr className="*:px-3 *:py-2 *:font-medium">
              <th className="w-px pl-5!">✅</th>
              {['Día', 'Hora', 'Contenido', 'Tipo', 'Canal'].map((title) => (
                <th key={title}>{title}</th>
              ))}
              <th className="w-px">
                <span className="sr-only">Eliminar</span>
              </th>
            </tr>
          </thead>
          <tbody className="@max-2xl:block">
            {tasks.map((task, index) => (
              <TaskRow
                key={index}
                task={task}
                onTick={(completed) => onChange((all) => all.with(index, { ...task, completed }))}
                onRemove={() => remove(index)}
              />
            ))}
          </tbody>
        </table>
      )}
    </section>
  )
}

/**
 * Keys are matched exactly, in lower case and without accents, as the tasks hold them; the
 * capitals on screen come from CSS. A type that isn't listed gives `undefined`, so the badge gets
 * no tone but still shows its text.
 */
const TYPE_TONES = new Map<string, Tone>([
  ['valor', 'accent'],
  ['conexion', 'special'],
  ['venta', 'bad'],
  ['motivacion', 'warning'],
])

/** A row of the table. Without room for columns, the content comes first and the rest below it. */
function TaskRow({
  task,
  onTick,
  onRemove,
}: {
  task: PlannerTask
  onTick: (completed: boolean) => void
  onRemove: () => void
}) {
  // Shared by the day, time and channel cells. The `@` variants measure the agenda's own
  // container, not the window, so the row turns from columns into stacked lines when the section
  // is narrow. In that layout the checkbox and the delete button are placed absolutely, and the
  // side padding of the row keeps their room free.
  const detail = 'text-soft whitespace-nowrap @max-2xl:text-note @2xl:px-3'
  return (
    <tr className="group relative flex-wrap items-center gap-x-2 gap-y-1 border-t border-line @max-2xl:flex @max-2xl:px-13 @max-2xl:py-3">
      <td className="top-0.5 left-0 @max-2xl:absolute">
        <Checkbox
          className="gap-0! pr-3 pl-4"
          label={<span className="sr-only">{task.content}</span>}
          checked={task.completed ?? false}
          onChange={onTick}
        />
      </td>
      <td className={cx(detail, 'font-semibold')}>{task.day}</td>
      <td className={detail}>{task.time}</td>
      <td
        className={cx(
          'w-full font-medium wrap-anywhere @max-2xl:-order-1 @2xl:p-3',
          task.completed && 'text-faint line-through',
        )}
      >
        {task.content}
      </td>
      <td className="uppercase @2xl:px-3">
        <Badge tone={TYPE_TONES.get(task.type)}>{task.type}</Badge>
      </td>
      <td className={detail}>{task.platform}</td>
      <td className="top-0.5 right-0 pr-2 @max-2xl:absolute">
        <IconButton
          isPlain
          label="Eliminar tarea"
          icon={<Trash2 />}
          className="@2xl:pointer-fine:not-group-hover:not-focus-visible:opacity-0"
          onClick={onRemove}
        />
      </td>
    </tr>
  )
}
