/*
 * Holds the form for a batch of boxes and writes that batch to the ERP. `registerCajas` checks the
 * fields, builds one record per box and passes `startNext` along with the write, to be called when
 * it is done. The shared `entry` marks what the form holds, so that a write ending late can tell
 * whether the user has moved on.
 */
import type { Trabajador } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { shallowReactive, watch } from 'vue'
import { byToast, newEntry, type ErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callNewElaboratedArticle } from '@/js/services/production/elaboratedArticles'
import { joinNames } from '@/js/utils/joinNames'
import { currentUsuario } from './useLineaCajas'

/** So many boxes of one product in one container, for one worker. */
export function useNewCajas(erp: ErpCall, LineaProduccion: LineaProduccion, onRegistered: () => void) {
  const form = shallowReactive({
    trabajador: null as Trabajador | null,
    producto: null as Articulo | null,
    envase: null as Articulo | null,
    cantidad: 0 as number | null,
  })
  // A rule gives false when its field is filled. For the number of boxes 0 and null both fail, so
  // the initial 0 does not pass.
  const errors = useFieldErrors({
    trabajador: () => !form.trabajador && t('common.needToSelectAWorker'),
    producto: () => !form.producto && t('common.needToSelectAProduct'),
    envase: () => !form.envase && t('common.needToSelectAPackage'),
    cantidad: () => !form.cantidad && t('production.countBoxes.register.needsOne'),
  })
  const describe = () =>
    joinNames(
      form.trabajador?.Sujeto?.NombreSujeto,
      form.producto?.Nombre,
      `${form.cantidad} × ${form.envase?.Nombre}`,
    )

  let entry = newEntry()
  // Synchronous, so that `entry` has already changed when the next statement runs. The number of
  // boxes is left out on purpose of this list: `startNext` compares it separately.
  watch(
    () => [form.trabajador, form.producto, form.envase],
    () => (entry = newEntry()),
    { flush: 'sync' },
  )

  /** The worker stays for the next ones. Whatever was entered since is not touched. */
  function startNext(sent: { entry: string; cajas: unknown[] }) {
    // Comes before the checks, since the boxes are registered even if the form now holds something
    // else.
    onRegistered()
    if (sent.entry !== entry) return
    entry = newEntry()
    // If 5 were sent and the user has typed 6 meanwhile, the form keeps its content, under a new
    // entry.
    if (sent.cajas.length !== form.cantidad) return
    Object.assign(form, { producto: null, envase: null, cantidad: 1 })
    errors.reset()
    shieldUntilSeen() // One more tap would mark the emptied fields, as if nothing had been registered.
  }

  async function registerCajas() {
    if (!errors.check()) return
    // Taken before the write, because `startNext` may empty the fields that the closing toast
    // names.
    const what = describe()
    const Fecha = new Date().toISOString()
    // A `cantidad` of 3 gives records with the ids 1, 2 and 3, each counting 1 and all with the
    // same `Fecha`.
    const cajas = Array.from({ length: form.cantidad ?? 0 }, (_, position) => ({
      Id: position + 1,
      Fecha,
      Envase: form.envase,
      Producto: form.producto,
      Trabajadores: [form.trabajador],
      LineaProduccion,
      Cantidad: 1,
      UsuarioCreacion: currentUsuario(),
    }))
    const sent = { entry, cajas }
    const done = await erp.writeAction(({ cajas }: typeof sent) => callNewElaboratedArticle(cajas), {
      preloader: t('production.countBoxes.register.preloader'),
      ...byToast(t('production.countBoxes.register.refused')),
      counts: { as: 'cajas', what, sent, entries: [entry], onDone: startNext },
    })
    if (done) BkNotification.Toast(joinNames(t('production.countBoxes.register.done'), what))
  }

  return { form, errors, registerCajas }
}
