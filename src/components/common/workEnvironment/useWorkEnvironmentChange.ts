/*
 * Moves the user's work environment in the ERP to a chosen place and date, and puts the result in
 * the app's store. `apply` refuses an incomplete choice and runs `change` as one ERP operation:
 * read what the ERP holds, write only if the choice differs from it, then read again. The outcome
 * comes back as 'changed', 'unchanged' or undefined and decides which message is shown.
 */
import type { EntornoDeTrabajo, GrupoEmpresarial } from '@tillora/common/entorno'
import dayjs from 'dayjs'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callGetUserEnvironment } from '@/js/services/shell/signIn'
import { callSetWorkEnvironment } from '@/js/services/shell/workEnvironment'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { isSamePlace, type Choice, type Level } from './workEnvironmentLevels'

const { Failure, Toast } = BkNotification

/** Hands a choice to the ERP, and stores the environment that results. */
export function useWorkEnvironmentChange() {
  const store = useAppConfigStore()
  const { operation, read } = useErpCall({ subject: 'entorno:trabajo' })

  // Takes the ERP's environment whole, its working date included, whereas `change` keeps a date of
  // the app.
  async function showHeld() {
    const held = await read(callGetUserEnvironment, { background: true })
    if (held) store.userEnviroment = held
  }

  async function change(
    steps: ErpSteps,
    shown: EntornoDeTrabajo,
    chosen: Pick<EntornoDeTrabajo, Level> & { GrupoEmpresarial: GrupoEmpresarial },
    date: Date,
  ) {
    const preloader = t('workEnvironment.info.changingWorkEnvironment')
    const readHeld = () =>
      steps.read(callGetUserEnvironment, {
        preloader,
        tellFailure: () => Failure(t('workEnvironment.info.couldNotGet')),
      })
    // An earlier change may have come late, and then the app shows another one than the ERP books on.
    const held = await readHeld()
    // Without knowing what the ERP holds there is nothing to compare the choice with, so nothing
    // is written.
    if (!held) return
    const { FechaTrabajo } = shown
    // The place comes from the ERP and the date from the app. This is stored even if the write
    // below is refused, so the app then shows where the ERP really books.
    store.userEnviroment = { ...held, EntornoDeTrabajo: { ...held.EntornoDeTrabajo, FechaTrabajo } }
    // No write is needed when the ERP is already there. If the app showed A, the ERP held B and
    // the user chose B, the outcome is still 'changed', because the screen moves from A to B.
    if (isSamePlace(held.EntornoDeTrabajo, chosen) && dayjs(FechaTrabajo).isSame(date, 'second'))
      return isSamePlace(shown, chosen) ? 'unchanged' : 'changed'

    const { GrupoEmpresarial, Empresa, Centro, Almacen } = chosen
    // Only ids are sent, and `Almacen` is left out altogether when no warehouse is chosen.
    const request = {
      GrupoEmpresarial: { Id: GrupoEmpresarial.Id },
      Empresa: { Id: Empresa.Id },
      Centro: { Id: Centro.Id },
      FechaTrabajo: date.toString(),
      ...(Almacen && { Almacen: { Id: Almacen.Id } }),
    }
    const accepted = await steps.writeAction(() => callSetWorkEnvironment(request), {
      preloader,
      onRefused: ({ Mensaje }) => Failure(Mensaje || t('workEnvironment.info.couldNotChange')),
      tellFailure: () => Failure(t('workEnvironment.info.couldNotChange')),
    })
    if (!accepted) return
    // The write has been accepted by now, so a failed second read must not undo it: the result is
    // then pieced together from the first read and the choice.
    const entorno = (await readHeld()) ?? {
      ...held,
      EntornoDeTrabajo: { ...held.EntornoDeTrabajo, ...chosen },
    }
    entorno.EntornoDeTrabajo.FechaTrabajo = date.toISOString()
    store.userEnviroment = entorno
    return 'changed'
  }

  /** True when the environment has changed. */
  async function apply(chosen: Choice, date: Date | null) {
    const { GrupoEmpresarial, Empresa, Centro, Almacen } = chosen
    // Kept from before the operation: `change` replaces the environment in the store and must
    // still be able to tell what the user was looking at.
    const shown = store.userEnviroment?.EntornoDeTrabajo
    if (!shown || !date) return
    if (!GrupoEmpresarial) return Toast(t('workEnvironment.info.enterpriseGroupNotSelected'))
    if (!Empresa) return Toast(t('workEnvironment.info.companyNotSelected'))
    if (!Centro) return Toast(t('workEnvironment.info.centerNotSelected'))

    const place = { GrupoEmpresarial, Empresa, Centro, Almacen }
    const outcome = await operation(steps => change(steps, shown, place, date), {
      what: `${withColon(t('common.workEnvironment'))} ${Centro.Nombre}`,
      reload: showHeld,
    })
    if (outcome === 'unchanged') return Toast(t('workEnvironment.info.environmentDataUnchanged'))
    if (outcome) Toast(t('workEnvironment.info.changedSuccessfully'))
    return !!outcome
  }

  return { apply }
}
