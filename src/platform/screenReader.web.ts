/** No browser tells. */
export const useScreenReader = () => false;
