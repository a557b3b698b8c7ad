/*
 * Shows one planet's facts and runs two requests on it, inspecting and attacking. Each result goes
 * into its own state through `onSuccess`, and rendering follows from those two values: the
 * inspection adds facts and can block the attack button, while the attack result fills the status
 * box.
 */
import { Radar, Swords } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { formatDecimals } from '@/core/format'
import type {
  PlanetAttackResult,
  PlanetInspection,
  UniversePlanet,
} from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { attackPlanet, inspectPlanet } from '../calls'
import { usePlanetLook, usePlanetWrite } from '../usePlanetWrite'

/**
 * A biome that isn't listed is shown in white.
 */
const BIOME_COLOURS: Record<string, string> = {
  crystal: '#5bc0f0',
  cybernetic: '#00f2ff',
  volcanic: '#ff6a00',
  frozen: '#88ccff',
  wasteland: '#ffd500',
}

const Line = ({
  name,
  colour,
  children,
}: {
  name: string
  /**
   * When left out, the value keeps the inherited text colour.
   */
  colour?: string
  children: ReactNode
}) => (
  <div className="flex justify-between gap-3">
    <dt className="text-soft">{name}</dt>
    <dd className="text-right font-semibold wrap-anywhere" style={{ color: colour }}>
      {children}
    </dd>
  </div>
)

/** The facts about a planet, and what can be done to it. Each planet has a panel of its own. */
export function TargetPanel({ planet, onClose }: { planet: UniversePlanet; onClose: () => void }) {
  const { id, name, owner_name, settlement_biome: biome } = planet
  // Neither state is reset when `planet` changes. The caller has to mount a new panel for another
  // planet, for example with a `key`, or the old planet's results would stay under the new name.
  const [inspection, setInspection] = useState<PlanetInspection>()
  const [attack, setAttack] = useState<PlanetAttackResult>()
  const inspecting = usePlanetLook<PlanetInspection>({
    send: () => inspectPlanet(id),
    failure: 'Error al inspeccionar',
    onSuccess: setInspection,
  })
  // The name includes the id, so attacks on different planets have different names.
  const attacking = usePlanetWrite<void, { outcome: PlanetAttackResult }>({
    name: `attack-${id}`,
    send: () => attackPlanet(id),
    // Takes a higher wallet balance as the sign that the attack went through. `Number` makes the
    // comparison numeric: as strings, '9' would rank above '10'.
    hasHappened: (before, now) => Number(now.walletBalance) > Number(before.walletBalance),
    failure: 'Error al atacar',
    // The answer can be missing. The substitute has no `coinsStolen`, so the box shows the success
    // title and the message but leaves out the list of figures.
    onSuccess: (answer) =>
      setAttack(answer?.outcome ?? { success: true, message: 'El botín ya está en tu balance.' }),
  })
  // Clears both results first, so old facts don't stand beside a running request. This also lifts
  // the block of a known shield until the new answer arrives, as `disabled` is then undefined.
  const inspect = () => {
    setInspection(undefined)
    setAttack(undefined)
    // Not awaited: the result arrives through `onSuccess`, and `isRunning` keeps the button busy
    // meanwhile.
    void inspecting.run()
  }
  const strike = () => {
    // `confirm` halts the page until it is answered. Refusing leaves the previous attack result in
    // place.
    if (!window.confirm(`¿Estás seguro de atacar a ${name} (@${owner_name})?`)) return
    // Only the attack result is cleared. The inspection stays, so its facts remain visible and its
    // shield still decides whether the button is enabled. Without an inspection the button is
    // enabled.
    setAttack(undefined)
    void attacking.run()
  }
  return (
    <section
      aria-label="Objetivo"
      className="absolute inset-x-3 bottom-3 z-10 grid max-h-[60%] gap-3 overflow-y-auto rounded-card border border-[#ff4500]/60 bg-panel p-4 sm:right-6 sm:bottom-6 sm:left-auto sm:w-96"
    >
      <h2 className="font-bold text-[#ff7a45]">OBJETIVO IDENTIFICADO</h2>
      <dl className="grid gap-1">
        <Line name="Planeta:">{name}</Line>
        <Line name="Comandante:">@{owner_name}</Line>
        <Line name="Bioma:" colour={BIOME_COLOURS[biome] ?? '#ffffff'}>
          {biome.toUpperCase()}
        </Line>
        {inspection && (
          <>
            <Line name="💰 Monedas en Almacén (robables):">
              {formatDecimals(inspection.storedCoins, 1)} DC
            </Line>
            <Line name="🏗️ Edificios operativos:">
              {inspection.buildingsAlive} / {inspection.buildingsTotal}
            </Line>
            <Line name="🛡️ Escudo activo:" colour={inspection.shielded ? '#00e5ff' : '#ff7a45'}>
              {inspection.shielded ? 'SÍ' : 'NO'}
            </Line>
          </>
        )}
      </dl>
      {inspection?.shielded && (
        <p className="text-coin">Objetivo protegido por escudo. Ataque imposible.</p>
      )}
      {attack && (
        <div role="status" className="grid gap-1 rounded-field bg-raised p-3">
          <b>{attack.success ? '⚔️ ATAQUE EXITOSO' : '❌ ATAQUE FALLIDO'}</b>
          {attack.success && attack.coinsStolen !== undefined && (
            <dl className="grid gap-1">
              <Line name="💰 Monedas robadas:">{formatDecimals(attack.coinsStolen, 1)} DC</Line>
              <Line name="🏚️ Edificios dañados:">{attack.buildingsDamaged ?? 0}</Line>
              <Line name="💥 Daño promedio:">{formatDecimals(attack.avgDamage, 0)}%</Line>
            </dl>
          )}
          {attack.message && <p className="text-soft">{attack.message}</p>}
        </div>
      )}
      <div className="grid grid-cols-2 gap-2">
        <Button look="quiet" icon={<Radar />} isBusy={inspecting.isRunning} onClick={inspect}>
          INSPECCIONAR
        </Button>
        <Button
          look="danger"
          icon={<Swords />}
          isBusy={attacking.isRunning}
          disabled={inspection?.shielded}
          onClick={strike}
        >
          ATACAR AHORA
        </Button>
        <Button look="plain" className="col-span-2" onClick={onClose}>
          CANCELAR
        </Button>
      </div>
    </section>
  )
}
