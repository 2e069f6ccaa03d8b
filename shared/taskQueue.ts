/** Runs a task once every earlier one has settled, and gives its result. */
export type TaskQueue = <Result>(task: () => Promise<Result>) => Promise<Result>

export function createTaskQueue(): TaskQueue {
  let last: Promise<unknown> = Promise.resolve()
  return (task) => {
    const result = last.then(task)
    // A failure belongs to the task's own caller and doesn't hold up the others.
    last = result.catch(() => {})
    return result
  }
}
