/** Answers to what the user has sent: until they are there, it is neither saved nor lost. */
const awaited = new Set<Promise<unknown>>();
let arrivedAt = -Infinity;

export function noteSending(answer: Promise<unknown>): void {
  awaited.add(answer);
  const end = () => awaited.delete(answer);
  answer.then(end, end);
}

export const noteArrival = (): void => void (arrivedAt = performance.now());

/** For a sign-in: no word of success stands above what loads then. */
export const forgetArrival = (): void => void (arrivedAt = -Infinity);

export const isSending = (): boolean => awaited.size > 0;

/** Until the pages have heard of all that is on its way. */
export async function allAnswered(): Promise<void> {
  await Promise.allSettled(awaited);
  await new Promise((resolve) => setTimeout(resolve));
}

/** Loading anew what has changed, for who has just sent something. */
export const followsArrival = (startedAt: number): boolean => startedAt - arrivedAt < 2000;
