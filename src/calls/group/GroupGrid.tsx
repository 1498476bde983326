export interface GroupGridProps {
  callId: string;
  mediaIsVideo: boolean;
  /** The height of the controls at the bottom, 0 until it has been measured. */
  bottomStackHeight: number;
  onMinimize: () => void;
}

/** The picture of a group call. */
export const GroupGrid = (_: GroupGridProps) => null;
