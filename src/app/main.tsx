import { createRoot } from 'react-dom/client'
import { engine } from '@/bridge/engine'
import { persistor, StoreProvider, store } from '@/store'
import { App } from './App'

const root = createRoot(document.getElementById('root')!)
void engine()
root.render(
  <StoreProvider store={store} persistor={persistor}>
    <App />
  </StoreProvider>,
)
