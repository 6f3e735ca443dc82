/**
 * The ten ways to write a recipe. Each returns what it is given: what it adds is that `plan`'s result types
 * the params that the drawing half reads, so a misspelt parameter does not compile.
 */
import type {
  BgEntry,
  CamEntry,
  DecorEntry,
  EnterEntry,
  ExitEntry,
  FxEntry,
  HoldEntry,
  LayoutEntry,
  NoParams,
  Params,
  TransEntry,
  TreatEntry,
} from './contract'

export const layout = <P extends Params>(entry: LayoutEntry<P>) => entry as unknown as LayoutEntry
export const enter = (entry: EnterEntry) => entry
export const hold = (entry: HoldEntry) => entry
export const exit = (entry: ExitEntry) => entry
export const decor = (entry: DecorEntry) => entry
export const treat = <P extends Params = NoParams>(entry: TreatEntry<P>) => entry as unknown as TreatEntry
export const bg = <P extends Params = NoParams>(entry: BgEntry<P>) => entry as unknown as BgEntry
export const cam = <P extends Params = NoParams>(entry: CamEntry<P>) => entry as unknown as CamEntry
export const fx = (entry: FxEntry) => entry
export const trans = <P extends Params = NoParams>(entry: TransEntry<P>) => entry as unknown as TransEntry
