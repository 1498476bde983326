import type { ReactionSummary } from '@/messages/types';
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

import type { StoryFrame } from './frames';

export interface StoryViewerProps {
  /** null while its author's stories are loading, or when nothing is left. */
  post: StoryFrame | null;
  /** Among the author's own stories. */
  postCount: number;
  postIndex: number;
  /** Over all authors; -1 while there is no story. */
  frameIndex: number;
  frameCount: number;
  prevFrame: StoryFrame | null;
  nextFrame: StoryFrame | null;
  authorName: string;
  authorSubtitle: string;
  /** It is the user's own story. */
  isMine: boolean;
  /** The author's stories are on their way. */
  loading: boolean;
  reactions: ReactionSummary['reactions'] | null;
  myReaction: string | null;
  commentCount: number;
  /** While the screen isn't the one shown, or its menu is open. */
  paused: boolean;
  onNext: () => void;
  onPrev: () => void;
  onClose: () => void;
  onReply: (text: string) => void;
  /** null takes the reaction back. */
  onReact: (key: string | null) => void;
  onOpenReactions?: () => void;
  onOpenComments: () => void;
  onMenu?: () => void;
}

export const StoryViewer = (_: StoryViewerProps) => <NotBuiltYet />;
