import { clamp } from './math'

// Colours are texts, "#RRGGBB", and are compared as texts in places: `toHex`, `hsl` and `fitContrast` write
// upper case as schemes do, `mix` writes lower case, so a mixed colour never passes for a scheme's own.

const digit = (unit: number): number => {
  if (unit >= 48 && unit <= 57) return unit - 48
  const lower = unit | 32
  return lower >= 97 && lower <= 102 ? lower - 87 : -1
}

/** The colour as 0xRRGGBB; what is no hexadecimal text reads as black. */
const parse = (colour: string): number => {
  if (!colour) return 0
  const digits = colour.charCodeAt(0) === 35 ? colour : `#${colour.replace('#', '')}`
  const short = digits.length === 4
  const end = Math.min(digits.length, 7)
  let value = 0
  for (let i = 1; i < end; i++) {
    const d = digit(digits.charCodeAt(i))
    if (d < 0) break
    value = short ? value * 256 + d * 17 : value * 16 + d
  }
  return value
}

const channel = (value: number): number => Math.round(clamp(value, 0, 255))

const write = (red: number, green: number, blue: number): string =>
  `#${((1 << 24) | (channel(red) << 16) | (channel(green) << 8) | channel(blue)).toString(16).slice(1)}`

/** Red, green and blue, 0 to 255. */
export const hex = (colour: string): [red: number, green: number, blue: number] => {
  const v = parse(colour)
  return [v >> 16, (v >> 8) & 255, v & 255]
}

export const rgba = (colour: string, a = 1): string => {
  const v = parse(colour)
  // Four decimals are finer than a surface stores, and ten times as fast to write as all of them.
  return `rgba(${v >> 16},${(v >> 8) & 255},${v & 255},${Math.round(a * 1e4) / 1e4})`
}

/** From c1 (t = 0) to c2 (t = 1), in lower case. */
export const mix = (c1: string, c2: string, t: number): string => {
  const a = parse(c1)
  const b = parse(c2)
  const red = a >> 16
  const green = (a >> 8) & 255
  const blue = a & 255
  return write(
    red + ((b >> 16) - red) * t,
    green + (((b >> 8) & 255) - green) * t,
    blue + ((b & 255) - blue) * t,
  )
}

/** Quick brightness, 0 to 1; below 0.5 a ground counts as dark. */
export const lum = (colour: string): number => {
  const v = parse(colour)
  return (0.2126 * (v >> 16) + 0.7152 * ((v >> 8) & 255) + 0.0722 * (v & 255)) / 255
}

/** #RRGGBB of any three numbers, held to 0..255. */
export const toHex = (red: number, green: number, blue: number): string =>
  write(red, green, blue).toUpperCase()

/** #RRGGBB of a hue in degrees (any turn), saturation and lightness 0 to 1. */
export const hsl = (hue: number, s: number, l: number): string => {
  const turn = (((hue % 360) + 360) % 360) / 360
  const q = l < 0.5 ? l * (1 + s) : l + s - l * s
  const p = 2 * l - q
  const at = (point: number): number => {
    const t = (point + 1) % 1
    if (t < 1 / 6) return 255 * (p + (q - p) * 6 * t)
    if (t < 1 / 2) return 255 * q
    if (t < 2 / 3) return 255 * (p + (q - p) * (2 / 3 - t) * 6)
    return 255 * p
  }
  return toHex(at(turn + 1 / 3), at(turn), at(turn - 1 / 3))
}

/** Hue in degrees, [0, 360), saturation and lightness 0 to 1. */
export const toHsl = (colour: string): [hue: number, s: number, l: number] => {
  const [red, green, blue] = hex(colour)
  const r = red / 255
  const g = green / 255
  const b = blue / 255
  const max = Math.max(r, g, b)
  const min = Math.min(r, g, b)
  const l = (max + min) / 2
  if (max === min) return [0, 0, l]
  const d = max - min
  const s = l > 0.5 ? d / (2 - max - min) : d / (max + min)
  if (max === r) return [60 * ((g - b) / d + (g < b ? 6 : 0)), s, l]
  return [60 * (max === g ? (b - r) / d + 2 : (r - g) / d + 4), s, l]
}

const linearLight = (value: number): number => {
  const v = value / 255
  return v <= 0.03928 ? v / 12.92 : ((v + 0.055) / 1.055) ** 2.4
}

const luminance = (colour: string): number => {
  const [red, green, blue] = hex(colour)
  return 0.2126 * linearLight(red) + 0.7152 * linearLight(green) + 0.0722 * linearLight(blue)
}

/** The WCAG contrast ratio, 1 to 21. */
export const contrast = (a: string, b: string): number => {
  const la = luminance(a)
  const lb = luminance(b)
  return (Math.max(la, lb) + 0.05) / (Math.min(la, lb) + 0.05)
}

/**
 * The colour, lightened on a dark ground or darkened on a light one until it reads; else white or near-black.
 */
export const fitContrast = (colour: string, bg: string, min = 3): string => {
  if (contrast(colour, bg) >= min) return (colour || '#000').toUpperCase()
  const dark = lum(bg) < 0.5
  let [hue, s, l] = toHsl(colour)
  for (let i = 0; i < 24; i++) {
    l = dark ? Math.min(0.96, l + 0.035) : Math.max(0.04, l - 0.035)
    const fitted = hsl(hue, s, l)
    if (contrast(fitted, bg) >= min) return fitted
  }
  return dark ? '#FFFFFF' : '#111111'
}
