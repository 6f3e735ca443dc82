/**
 * Wraps the setters and methods on the canvas prototypes while the given drawing runs, logs each
 * call and passes it on, then hands back a closure that repeats the log on the same targets.
 */
interface Call {
  native: (...args: unknown[]) => unknown
  target: unknown
  args: unknown[]
}

/** Runs `draw` and notes what it asks of any canvas. Returns a function that asks the same once more. */
export const recorded = (draw: () => void): (() => void) => {
  const calls: Call[] = []
  const undo: (() => void)[] = []
  for (const proto of [CanvasRenderingContext2D.prototype, HTMLCanvasElement.prototype]) {
    for (const [name, property] of Object.entries(Object.getOwnPropertyDescriptors(proto))) {
      // Getter-only properties yield no function here and stay untouched.
      const native = property.set ?? property.value
      if (typeof native !== 'function' || name === 'constructor') continue
      const noting = function (this: unknown, ...args: unknown[]) {
        calls.push({ native, target: this, args })
        return native.apply(this, args)
      }
      Object.defineProperty(proto, name, { ...property, [property.set ? 'set' : 'value']: noting })
      undo.push(() => Object.defineProperty(proto, name, property))
    }
  }
  try {
    draw()
  } finally {
    // Runs even when drawing throws, or later canvas calls would go on being noted.
    for (const restore of undo) restore()
  }
  return () => {
    for (const { native, target, args } of calls) Reflect.apply(native, target, args)
  }
}
