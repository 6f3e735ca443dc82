import { send } from './protocol'

// Loaded before the engine, so that a failure while the engine loads reaches the host too. In the capture
// phase the page also hears of elements that fail.
addEventListener('error', () => send({ type: 'ondel:tessik:error' }), true)
