import type { BotSummary } from '@/bots/botEditorRoute';
import type { ChatType } from '@/store/chatKey';

/** A path, or a path with bracketed names and their values. */
export type Address = string | { pathname: string; params: Record<string, string> };

export type EditorTarget =
  | { screen: 'editChannel' | 'channelRoles' | 'channelImport'; channelId: number }
  | { screen: 'editGroup' | 'addMembers'; roomId: number }
  | { screen: 'botEditor'; bot: BotSummary }
  | { screen: 'editUsername' | 'newBot' };

export type SettingsPaneScreen =
  'invites' | 'bots' | 'devices' | 'recentCalls' | 'editProfile' | 'scheduled' | 'deleteAccount';

/** What the right pane of the wide layout shows; `backTo` is where its back button leads. */
export type PaneSelection = { backTo?: PaneSelection } & (
  | { kind: 'chat'; chatId: number; chatType: ChatType }
  | { kind: 'channel' | 'channelInfo'; channelId: number }
  | { kind: 'group'; roomId: number }
  | { kind: 'user'; userId: number; handle?: string }
  | { kind: 'botInfo'; botId: number }
  | { kind: 'editor'; editor: EditorTarget }
  | { kind: 'settings'; screen: SettingsPaneScreen }
);
