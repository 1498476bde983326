import { VirtualizedList } from '@/platform/lists/InvertedListParts';

interface Props<T> {
  data: readonly T[];
  keyExtractor: (item: T) => string;
  extraData: RowInSight;
}

/** The key of a row that the reader sees, away from the newest end. */
export interface RowInSight {
  current?: string;
}

interface State<T> {
  /** Where it is now tells the list how many rows have come before those that are drawn. */
  firstVisibleItemKey?: string;
  renderMask: { numCells: () => number };
  rows?: readonly T[];
}

const { getDerivedStateFromProps: derive } = VirtualizedList as unknown as {
  getDerivedStateFromProps: <T>(props: Props<T>, state: State<T>) => State<T>;
};

/**
 * By itself the list holds the reader's place only when rows come at the newest end. After a long absence they also
 * come between that and the reader. It finds a `RowInSight` in its `extraData`.
 */
export class SteadyList<T> extends VirtualizedList<T> {
  static getDerivedStateFromProps<T>(props: Props<T>, state: State<T>): State<T> {
    const { data, keyExtractor, extraData: rowInSight } = props;
    const { rows = data } = state;
    if (data.length === rows.length) return { ...derive(props, state), rows: data };
    const placeIn = (list: readonly T[]) =>
      list.findIndex((row) => keyExtractor(row) === rowInSight.current);
    const way = placeIn(rows) < 0 ? 0 : placeIn(data) - placeIn(rows);
    const first = way > 0 ? data[way] : rows[0];
    const before = {
      ...state,
      firstVisibleItemKey: first && keyExtractor(first),
      // When the list was about to draw others, it has counted the new ones already, and would overlook them.
      renderMask: { numCells: () => rows.length },
    };
    return { ...derive(props, before), rows: data };
  }
}
