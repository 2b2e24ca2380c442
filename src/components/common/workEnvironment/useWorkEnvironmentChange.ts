import type { EntornoDeTrabajo, EntornoTrabajoSetRequest } from '@tillora/common/entorno'
import dayjs from 'dayjs'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetUserEnvironment } from '@/js/services/shell/signIn'
import { callSetWorkEnvironment } from '@/js/services/shell/workEnvironment'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { LEVELS, type Choice } from './workEnvironmentLevels'

const { Failure, Toast } = BkNotification

const isEnvironmentDataUnchanged = (stored: EntornoDeTrabajo, chosen: Choice, date: Date) =>
  LEVELS.every(level => (chosen[level]?.Id ?? 0) === (stored[level]?.Id ?? 0)) &&
  dayjs(stored.FechaTrabajo).isSame(date, 'second')

/** Hands a choice to the ERP, and stores the environment that results. */
export function useWorkEnvironmentChange() {
  const store = useAppConfigStore()
  const { operation } = useErpCall()

  async function change(erp: ErpSteps, request: EntornoTrabajoSetRequest, date: Date) {
    const accepted = await erp.writeAction(() => callSetWorkEnvironment(request), {
      preloader: t('workEnvironment.info.changingWorkEnvironment'),
      onRefused: ({ Mensaje }) => Failure(Mensaje || t('workEnvironment.info.couldNotChange')),
      tellFailure: () => Failure(t('workEnvironment.info.couldNotChange')),
      // Or the app would show one centre while the ERP books on another.
      async reload() {
        const held = await erp.read(callGetUserEnvironment, { background: true })
        if (held) store.userEnviroment = held
      },
    })
    if (!accepted) return
    const entorno = await erp.read(callGetUserEnvironment, {
      preloader: false,
      tellFailure: () => Failure(t('workEnvironment.info.couldNotGet')),
    })
    if (!entorno) return
    entorno.EntornoDeTrabajo.FechaTrabajo = date.toISOString()
    store.userEnviroment = entorno
    Toast(t('workEnvironment.info.changedSuccessfully'))
    return true
  }

  /** True when the environment has changed. */
  async function apply(chosen: Choice, date: Date | null) {
    const stored = store.userEnviroment?.EntornoDeTrabajo
    const { GrupoEmpresarial, Empresa, Centro, Almacen } = chosen
    if (!stored || !date) return
    if (!GrupoEmpresarial) return Toast(t('workEnvironment.info.enterpriseGroupNotSelected'))
    if (!Empresa) return Toast(t('workEnvironment.info.companyNotSelected'))
    if (!Centro) return Toast(t('workEnvironment.info.centerNotSelected'))
    if (isEnvironmentDataUnchanged(stored, chosen, date))
      return Toast(t('workEnvironment.info.environmentDataUnchanged'))

    const request = {
      GrupoEmpresarial: { Id: GrupoEmpresarial.Id },
      Empresa: { Id: Empresa.Id },
      Centro: { Id: Centro.Id },
      FechaTrabajo: date.toString(),
      ...(Almacen && { Almacen: { Id: Almacen.Id } }),
    }
    return operation(erp => change(erp, request, date))
  }

  return { apply }
}
