interface Window {
  /** Only in the build for the browser tests. */
  mainStack?: import('@/js/common/pageStack').PageStack
}
