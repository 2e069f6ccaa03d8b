import { shaka } from './shaka.ts'

type Variant = shaka.extern.Variant
type BanCurrentStream = (type: string, seconds: number) => void

/**
 * The engine bans a quality that drops frames for a while, and takes the next that covers the window.
 * That is a larger one, which an overloaded machine plays even worse. This one only ever steps down.
 */
export class QualityChooser extends shaka.abr.SimpleAbrManager {
  #offered: readonly Variant[] = []
  #chosen?: Variant
  #tooHeavy?: Variant

  override init(switchTo: unknown, ban: BanCurrentStream): void {
    const stepDown: BanCurrentStream = (type, seconds) => {
      if (!this.#chosen || this.#getLighterThan(this.#chosen).length === 0) return
      this.#tooHeavy = this.#chosen
      ban(type, seconds)
    }
    super.init(switchTo, stepDown)
  }

  override setVariants(variants: Variant[], isLowLatency: boolean): boolean {
    this.#offered = variants
    // The engine offers its variants anew when a ban begins and when it ends.
    const lighter = this.#tooHeavy?.disabledUntilTime ? this.#getLighterThan(this.#tooHeavy) : []
    return super.setVariants(lighter.length > 0 ? lighter : variants, isLowLatency)
  }

  override chooseVariant(preferFastSwitching?: boolean): Variant {
    this.#chosen = super.chooseVariant(preferFastSwitching)
    return this.#chosen
  }

  #getLighterThan({ bandwidth }: Variant): Variant[] {
    return this.#offered.filter((variant) => variant.bandwidth < bandwidth)
  }
}
