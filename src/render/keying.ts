import type { Ctx, Plan } from '../contract'
import { saved } from '../core'
import { KEY_BG } from '../styles'
import { blank, drain, flood, plain } from './pixels'
import type { Stage } from './surfaces'

/**
 * Makes the finished frame fit for keying: greys on the key's colour. In transparent output there is no
 * ground to colour, and what is half there stays so.
 */
export const keyFinish = (
  stage: Stage,
  ctx: Ctx,
  key: NonNullable<Plan['keyBg']>,
  transparent?: boolean,
): void =>
  saved(ctx, () => {
    plain(ctx)
    if (!transparent) {
      drain(ctx)
      if (key === 'green') flood(ctx, KEY_BG.green, 1, 'screen')
      return
    }
    const { canvas } = ctx
    const grey = blank(stage.scratch, canvas.width, canvas.height)
    if (stage.filterOK) grey.filter = 'grayscale(1)'
    grey.drawImage(canvas, 0, 0)
    if (!stage.filterOK) {
      drain(grey)
      grey.globalCompositeOperation = 'destination-in'
      grey.drawImage(canvas, 0, 0)
    }
    ctx.globalCompositeOperation = 'copy'
    ctx.drawImage(stage.scratch, 0, 0)
  })
