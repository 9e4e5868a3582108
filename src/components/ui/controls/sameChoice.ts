/** Whether two values stand for the same choice: servers may write numbers as texts. */
export const isSame = (one: unknown, other: unknown) =>
  typeof one === 'object' ? JSON.stringify(one) === JSON.stringify(other) : String(one) === String(other)
