import 'virtual:kit-palette.css'
import '@/static/styles/kit.less'
import '@fontsource-variable/archivo/wdth.css'
import '@/static/styles/new-styles.css'
import '@/static/styles/old-styles.css'
import '@/static/styles/old-styles-classes.css'
import '@/static/styles/app.css'
import { createApp } from 'vue'
import App from '@/App.vue'
import { installKit } from '@/js/common/kit'
import { mainStack } from '@/js/router'
import { pinia } from '@/js/stores/pinia'

installKit()
createApp(App).use(pinia).mount('#app')

if (import.meta.env.MODE === 'test') window.mainStack = mainStack
