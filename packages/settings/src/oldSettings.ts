/*
 * Maps the fields of five older stores to the present settings, and reads their values for the
 * move into the new set. An outer key names an entry in localStorage. An inner key is a path into
 * its JSON, with a dot between levels and a number for a place in a list; the text on the right is
 * the setting that receives the value. The paths describe data already saved on devices, so
 * renaming a setting changes the right side only. Settings that are absent here, such as those for
 * auctions, have no old value to take over.
 */
import { readOldFields, type OldFields } from '@tillora/common/storage/oldFields'
import type { SettingsKeys } from './registry'

/** Where earlier versions kept the settings. */
const settingsToMigrate: OldFields<SettingsKeys> = {
  appConfig: {
    automaticUpdateAlertERP: 'Alertas.ActualizarAutomaticamente',
    automaticUpdateIntervalAlertERP: 'Alertas.TiempoActualizacionAutomatica',
    language: 'App.Idioma',
    urlApp: 'App.URLWebService',
    logoApp: 'App.Logo',
    'informationBarSettings.showInformationBar': 'BarraInformacion.MostrarBarra',
    'informationBarSettings.showUsername': 'BarraInformacion.MostrarNombreUsuario',
    'informationBarSettings.showRoute': 'BarraInformacion.MostrarRuta',
    'informationBarSettings.showCenter': 'BarraInformacion.MostrarCentro',
    'informationBarSettings.showAppVersion': 'BarraInformacion.MostrarVersionApp',
    'informationBarSettings.order': 'BarraInformacion.OrdenElementos',
    'sideNavbarSettings.showSideNavbar': 'BarraNavegacionLateral.MostrarBarra',
    'sideNavbarSettings.showPalletizing': 'BarraNavegacionLateral.MostrarPaletizado',
    'sideNavbarSettings.showMultiplePalletizing': 'BarraNavegacionLateral.MostrarPaletizadoMultiple',
    'sideNavbarSettings.showManageProductionLines': 'BarraNavegacionLateral.MostrarGestionarLineasProduccion',
    'sideNavbarSettings.showProductionOrdersStatus': 'BarraNavegacionLateral.MostrarEstadoPedidosProduccion',
    'sideNavbarSettings.showManageProductionOutputs':
      'BarraNavegacionLateral.MostrarGestionarSalidasProduccion',
    'sideNavbarSettings.order': 'BarraNavegacionLateral.OrdenElementos',
  },
  commercialisation: {
    mostrarFirmaRetornables: 'Retornables.MostrarFirma',
  },
  expeditions: {
    mostrarNombreDireccion: 'Expediciones.MostrarNombreDireccion',
  },
  traceability: {
    replanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente:
      'Picking.ReplanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente',
    lecturaCodigoBarrasPorDefecto: 'Volcado.LecturaCodigoBarrasPorDefecto',
    confirmacionAntesDeVolcar: 'Volcado.ConfirmacionAntesDeVolcar',
    volcadoPorNFCActivo: 'Volcado.VolcarPorLecturaNFC',
    volcadoPorNFCTrabajarConIdReversed: 'Volcado.VolcarPorLecturaNFCTrabajarConIdInverso',
    lineaEstablecidaPorDefecto: 'Volcado.LineaProduccionEstablecidaPorDefecto',
    puntoEstablecidoPorDefecto: 'Volcado.PuntoVolcadoEstablecidoPorDefecto',
    permitirLoginNFC: 'App.PermitirLoginNFC',
    campoOrdenacionPuntosPaletizado: 'PuntosPaletizado.CampoOrdenacionPuntosPaletizado',
    'configuracionPuntoPaletizado.PaleActivo.Visualizar': 'Paletizado.PaleActivo.MostrarInformacion',
    'configuracionPuntoPaletizado.PaleActivo.MostrarNumeroSerie': 'Paletizado.PaleActivo.MostrarNumeroSerie',
    'configuracionPuntoPaletizado.PaleActivo.MostrarProducto': 'Paletizado.PaleActivo.MostrarProducto',
    'configuracionPuntoPaletizado.PaleActivo.MostrarEnvase': 'Paletizado.PaleActivo.MostrarEnvase',
    'configuracionPuntoPaletizado.PaleActivo.MostrarPale': 'Paletizado.PaleActivo.MostrarPale',
    'configuracionPuntoPaletizado.PaleActivo.MostrarEnvasesPorPale':
      'Paletizado.PaleActivo.MostrarEnvasesPorPale',
    'configuracionFinPaleFrmPaletizado.ImprimirEtiquetaFinPale': 'Paletizado.FinPale.ImprimirEtiqueta',
    'configuracionFinPaleFrmPaletizado.PesajeFinPale': 'Paletizado.FinPale.Pesaje',
    mostrarTrabajadores: 'RegistroCajas.MostrarTrabajadores',
    activarAlertasYNotificaciones: 'Alertas.ActivarConFiltro',
    filtrarAlertasYNotificacionesPorLineaYPuntoDePaletizadoSeleccionado:
      'Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado',
    mostrarAlertasYNotificacionesDePedidosModificados:
      'Trazabilidad.Alertas.MostrarAlertasPedidosModificados',
    mostrarAlertasYNotificacionesDePlanificacionesYDesplanificaciones:
      'Trazabilidad.Alertas.PlanificacionesYDesplanificaciones',
    'configuracionLecturaPaleFrmPaletizado.UtilizarFlash': 'Paletizado.LecturaPale.UtilizarFlash',
    'configuracionLecturaPaleFrmPaletizado.OrientacionCamaraLecturaCodigos':
      'Paletizado.LecturaPale.OrientacionCamaraLecturaCodigos',
    'configuracionLecturaCajasFrmPaletizado.LecturaContinuaCodigosBarras':
      'Paletizado.LecturaCajas.LecturaContinuaCodigosBarras',
    'configuracionLecturaCajasFrmPaletizado.LecturaContinuaCodigosBarrasManual':
      'Paletizado.LecturaCajas.LecturaContinuaCodigosBarrasManual',
    'configuracionLecturaCajasFrmPaletizado.UtilizarFlash': 'Paletizado.LecturaCajas.UtilizarFlash',
    'configuracionLecturaCajasFrmPaletizado.OrientacionCamaraLecturaCodigos':
      'Paletizado.LecturaCajas.OrientacionCamaraLecturaCodigos',
    'configuracionLecturaRegistroActividadFrmPaletizado.LecturaContinuaCodigosBarras':
      'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarras',
    'configuracionLecturaRegistroActividadFrmPaletizado.LecturaContinuaCodigosBarrasManual':
      'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarrasManual',
    'configuracionLecturaRegistroActividadFrmPaletizado.UtilizarFlash':
      'Paletizado.LecturaRegistroActividad.UtilizarFlash',
    'configuracionLecturaRegistroActividadFrmPaletizado.OrientacionCamaraLecturaCodigos':
      'Paletizado.LecturaRegistroActividad.OrientacionCamaraLecturaCodigos',
    'configuracionLecturaCajasFrmPicking.LecturaContinuaCodigosBarras':
      'Picking.LecturaCajas.LecturaContinuaCodigosBarras',
    'configuracionLecturaCajasFrmPicking.LecturaContinuaCodigosBarrasManual':
      'Picking.LecturaCajas.LecturaContinuaCodigosBarrasManual',
    'configuracionLecturaCajasFrmPicking.UtilizarFlash': 'Picking.LecturaCajas.UtilizarFlash',
    'configuracionLecturaCajasFrmPicking.OrientacionCamaraLecturaCodigos':
      'Picking.LecturaCajas.OrientacionCamaraLecturaCodigos',
    'configuracionLecturaCajasFrmPicking.OtrasOpciones.0.Valor': 'Picking.LecturaCajas.LecturaEnTraspaso',
  },
  warehouse: {
    campoFormaRecuento: 'InventarioRegularizacion.FormaRecuento',
  },
}

/**
 * Handed to the value set as a function, so the set decides whether the old stores are read. For
 * example, a traceability entry of
 * {"configuracionLecturaCajasFrmPicking":{"OtrasOpciones":[{"Valor":true}]}} is followed through
 * OtrasOpciones, 0 and Valor, and gives true for 'Picking.LecturaCajas.LecturaEnTraspaso'. A null
 * at the end of a path is a value and is taken over, as with language. A null halfway, as with
 * informationBarSettings, yields nothing, and the setting keeps its default. A store whose JSON is
 * broken is passed over without stopping the others.
 */
export const readOldSettings = () => readOldFields(settingsToMigrate)
