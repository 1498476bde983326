import { botEditorSeed } from '@/bots/botEditorRoute';
import { BotEditorView } from '@/bots/BotEditorView';
import { NewBotView } from '@/bots/NewBotView';
import { ChannelImportView } from '@/channels/ChannelImportView';
import { ChannelRolesView } from '@/channels/ChannelRolesView';
import { EditChannelView } from '@/channels/EditChannelView';
import type { EditorTarget } from '@/navigation/types';
import { AddMembersView } from '@/people/AddMembersView';
import { EditGroupView } from '@/people/EditGroupView';
import { EditUsernameView } from '@/people/EditUsernameView';

export interface EditorPaneProps {
  target: EditorTarget;
  onBack: () => void;
  /** What the pane showed is gone for good. */
  onClear: () => void;
}

/** The editor that the right pane of the wide layout shows. */
export function EditorPane({ target, onBack, onClear }: EditorPaneProps) {
  const pane = { embedded: true, onBack };
  switch (target.screen) {
    case 'editChannel':
      return <EditChannelView channelId={target.channelId} onDeleted={onClear} {...pane} />;
    case 'channelRoles':
      return <ChannelRolesView channelId={target.channelId} {...pane} />;
    case 'channelImport':
      return <ChannelImportView channelId={target.channelId} {...pane} />;
    case 'editGroup':
      return <EditGroupView roomId={target.roomId} {...pane} />;
    case 'addMembers':
      return <AddMembersView roomId={target.roomId} {...pane} />;
    case 'botEditor':
      return <BotEditorView botId={target.bot.id} seed={botEditorSeed(target.bot)} {...pane} />;
    case 'editUsername':
      return <EditUsernameView {...pane} />;
    case 'newBot':
      return <NewBotView {...pane} />;
    default:
      return null;
  }
}

/** As long as it stays the same, an open editor keeps what was entered. */
export const editorPaneKey = (target: EditorTarget) => {
  if ('channelId' in target) return `${target.screen}:${target.channelId}`;
  if ('roomId' in target) return `${target.screen}:${target.roomId}`;
  if ('bot' in target) return `${target.screen}:${target.bot.id}`;
  return target.screen;
};
