/** A browser completes what begins with "/" by itself. */
export const fileAddress = (address: string) => address;
