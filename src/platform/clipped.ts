/** For a view that cuts off what it moves beyond its edges. */
export const clipped = { overflow: 'hidden' } as const;
