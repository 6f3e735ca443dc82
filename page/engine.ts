/*
 * Starts the engine on the page's canvas, with the error forwarder loaded before everything else.
 */
import '../host/error-forwarder'
import '../src'
import { forwardKeys } from '../host/keyboard'
import { startUp } from '../host/start-up'

forwardKeys()
startUp(document.querySelector('canvas')!)
