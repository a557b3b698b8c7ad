/*
 * Renders a centred invitation to log in, with three short promises, above a wide street picture.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { Checked, HEADING } from './LandingSection'
import { RevealOnScroll } from './RevealOnScroll'

/**
 * The negative margin pulls the picture up behind the text, which stays on top through relative
 * and z-1. On narrow screens the picture is 210% wide, and max-w-none is needed to lift Tailwind's
 * usual limit of 100% for images. The empty alt marks it as decoration.
 */
export function ClosingCall() {
  return (
    <section>
      <RevealOnScroll className="site-column relative z-1 grid justify-items-center gap-4 text-center">
        <h2 className={HEADING}>¿Estás listo para dar el salto digital?</h2>
        <p className="text-soft lg:text-[1.0625rem]">
          Tu catálogo, tu próximo viaje y la partida de esta noche te esperan adentro.
        </p>
        <Link to={paths.login()} className={buttonClass()}>
          Iniciar Sesión
        </Link>
        <ul className="flex flex-wrap justify-center gap-x-5 gap-y-1.5 text-note">
          <Checked>Sin cargos mensuales</Checked>
          <Checked>Acceso seguro</Checked>
          <Checked>Soporte vía WhatsApp</Checked>
        </ul>
      </RevealOnScroll>
      <img
        src="/pictures/street.svg"
        alt=""
        width={1600}
        height={760}
        loading="lazy"
        className="-mt-[34vw] w-[210%] max-w-none md:-mt-[5vw] md:w-full"
      />
    </section>
  )
}
