const MAX_ENTRIES = 1000

/** For notes on requests under way. Chromium doesn't report the end of each, so the oldest make room. */
export class RecentMap<Value> extends Map<string, Value> {
  override set(key: string, value: Value): this {
    const [oldest] = this.keys()
    if (oldest !== undefined && this.size >= MAX_ENTRIES) this.delete(oldest)
    return super.set(key, value)
  }
}
