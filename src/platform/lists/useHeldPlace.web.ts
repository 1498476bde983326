/** In a browser our `ScrollView` sees for itself which rows are on the screen, and which of them moved. */
export const useHeldPlace = (items: readonly unknown[], _keyOf: unknown, hasHeader: boolean) => ({
  maintainVisibleContentPosition: { minIndexForVisible: hasHeader ? 1 : 0, items },
});
