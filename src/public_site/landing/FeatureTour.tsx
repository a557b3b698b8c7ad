/*
 * Presents the features one tab at a time. The only state is the chosen tab's id: the chip row
 * sets it, and each render looks up the matching entry of LANDING_FEATURE_TABS for the scene,
 * texts and feature list. The screenshot's file name is built from the same id, so a new tab needs
 * a picture with that name.
 */
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { ChipRow } from '@/ui/ChipRow'
import { StreetView } from '../pages/StreetView'
import { LANDING_FEATURE_TABS } from './featureTabs'
import { Checked, LandingSection, PICTURE_CARD, WithLead } from './LandingSection'

/**
 * Built once when the module loads, since the chips don't depend on any state.
 */
const CHOICES = LANDING_FEATURE_TABS.map(({ id, title, Icon }) => ({
  value: id,
  label: (
    <span className="flex items-center gap-2">
      <Icon className="size-4.5" />
      {title}
    </span>
  ),
}))

export function FeatureTour() {
  // This has to be the id of a tab in the list, because the first render already looks it up.
  const [activeId, setActiveId] = useState('tiendas')
  // For an unknown id, find gives undefined and taking it apart would throw. Later ids come from
  // CHOICES, which is made from the same list.
  const { id, title, Icon, place, screen, description, features } = LANDING_FEATURE_TABS.find(
    (tab) => tab.id === activeId,
  )!
  // The article's key is the tab's id, so a new choice mounts a fresh article and its slide-in
  // animation plays again. Without the key React would reuse the element, and the animation would
  // run only the first time.
  return (
    <LandingSection
      title="Todo lo que puedes hacer en TarvoQOR"
      subtitle="Elige por dónde empezar."
    >
      <div className="grid grid-cols-1 gap-4">
        <div className="-mx-4 *:px-4">
          <ChipRow label="Funciones" options={CHOICES} value={id} onChange={setActiveId} />
        </div>
        <article key={id} className={`grid animate-slide-in md:grid-cols-2 ${PICTURE_CARD}`}>
          <StreetView place={place} className="h-84 md:h-full md:min-h-112">
            <div className="absolute inset-0 flex items-end justify-center bg-veil/40">
              <img
                src={`/pictures/${id}.webp`}
                alt={screen}
                width={390}
                height={560}
                loading="lazy"
                className="w-54 rounded-t-3xl border-6 border-b-0 border-veil bg-base shadow-2xl ring-1 ring-white/25 md:w-72"
              />
            </div>
          </StreetView>
          <div className="grid content-center justify-items-start gap-3 p-5 lg:p-10">
            <h3 className="flex items-center gap-3 text-title">
              <Icon className="size-6 shrink-0 text-accent" />
              {title}
            </h3>
            <p className="text-soft">{description}</p>
            <h4 className="mt-2 font-bold">Características Clave:</h4>
            <ul className="mb-3 grid gap-2.5">
              {features.map((feature) => (
                <Checked key={feature}>
                  <WithLead text={feature} />
                </Checked>
              ))}
            </ul>
            <Link to={paths.login()} className={buttonClass({ look: 'quiet' })}>
              Iniciar Sesión
            </Link>
          </div>
        </article>
      </div>
    </LandingSection>
  )
}
