/** Lets the app draw between two pieces of work. */
export const yieldToUi = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
