/*
 * Draws the overlay in design pixels through the environment it is given, with margins and type
 * sized from the frame's height. At a height of 1080 the margin is 49, a corner arm 37.8 and the
 * type 17.28.
 */
import type { DrawEnv, Plan, TextItem } from '../contract'
import { clamp, fmtTime, lerp, padNumber } from '../core'

/** The viewfinder over the frame: corner marks, title, a blinking dot, timecode, line and progress. */
export const drawHUD = (env: DrawEnv, plan: Plan): void => {
  const { W, H, sc, st, step, t } = env
  // Null between two cuts, whatever the environment's type says.
  const cut: DrawEnv['cut'] | null = env.cut
  const m = Math.round(0.045 * H)
  const L = 0.035 * H
  const size = clamp(0.016 * H, 10, 18)
  const mono = st.fonts.mono[0] ?? 'mono'
  const x0 = m + 0.6 * L
  const y0 = m + 0.9 * L
  const x1 = W - x0
  const y1 = H - y0
  const write = (text: string, x: number, y: number, more?: Partial<TextItem>) =>
    env.draw({ text, x, y, size, font: mono, color: sc.sub, align: 'left', track: 0.1, ...more })

  // The arms carry a sign that points them inwards, so one polyline serves all four corners.
  for (const [x, inX] of [
    [m, L],
    [W - m, -L],
  ]) {
    for (const [y, inY] of [
      [m, L],
      [H - m, -L],
    ]) {
      env.line(
        [
          [x + inX, y],
          [x, y],
          [x, y + inY],
        ],
        sc.sub,
        1.4,
        0.9,
      )
    }
  }

  const title = (plan.title || 'UNTITLED') + (plan.artist && ` / ${plan.artist}`)
  write(title, x0, y0, { font: st.fonts.body[0], track: 0.12 })
  // Lit for two steps, dark for the next two.
  if (step % 4 < 2) env.circle(W - m - 2.6 * L, y0, 0.32 * size, sc.accent)
  write('REC', W - m - 2.2 * L, y0)

  write(fmtTime(t, plan.fps), x0, y1)
  // Lines count from 0, so the first reads as 1, and no cut at all as 0.
  const line = padNumber((cut?.line ?? -1) + 1)
  write(`LYRIC ${line}/${padNumber(plan.lines.length)}`, x1, y1, { align: 'right' })

  const from = 0.3 * W
  const done = plan.duration > 0 ? clamp(t / plan.duration) : 0
  env.line(
    [
      [from, y1],
      [0.7 * W, y1],
    ],
    sc.sub,
    1,
    0.35,
  )
  // At a width of 1920 the track runs from 576 to 1344; a quarter through the song this ends at
  // 768.
  env.line(
    [
      [from, y1],
      [lerp(from, 0.7 * W, done), y1],
    ],
    sc.accent,
    2,
    0.9,
  )
}
