/**
 * Options of `useHotkeys` for a letter that is only ignored in a text field. By default sliders and switches
 * swallow it too, and they keep the focus after the pointer has moved them.
 */
export const UNLESS_TYPING = {
  enableOnFormTags: true,
  ignoreEventWhen: ({ target }: KeyboardEvent) =>
    target instanceof Element &&
    target.matches('textarea, input:not([type="range"], [type="checkbox"])'),
}
