/**
 * Options of `useHotkeys` for a key that is only ignored in a text field. By default a slider swallows
 * it too, and a slider keeps the focus after it has been dragged.
 */
export const UNLESS_TYPING = {
  enableOnFormTags: true,
  ignoreEventWhen: ({ target }: KeyboardEvent) =>
    target instanceof Element && target.matches('textarea, input:not([type="range"])'),
}
