import type { FontKey, Plan } from '../contract'
import { hasFont } from './catalogue'

/** Every face a plan draws with, the HUD's first; "@var" stands for the two variable faces. */
export const fontsOfPlan = (plan?: Pick<Plan, 'style' | 'cuts'> | null): FontKey[] => {
  if (!plan) return ['mono']
  const named = [
    'mono',
    ...Object.values(plan.style.fonts).flat(),
    ...plan.cuts.flatMap((cut) => Object.values(cut.params).flat()),
  ]
  const keys = [...new Set(named.filter(hasFont))]
  return plan.cuts.some((cut) => cut.weightGrow) ? [...keys, '@var'] : keys
}
