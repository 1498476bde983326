/*
 * Picks the editor view for a target and hands it the target's ids along with what it needs to
 * live in a pane. The views come through lazyScreen, so the first one shown before their code has
 * arrived starts the loading, and a blank or waiting screen stands in for it.
 */
import type { ReactElement } from 'react';

import { botEditorSeed } from '@/bots/botEditorRoute';
import type { EditorTarget } from '@/navigation/types';

import { lazyScreen } from '../lazyScreen';

/**
 * These names must be exports of the screens module, which the type of lazyScreen checks. They are
 * wrapped once, outside the component, or each render would mount a new editor and drop what was
 * typed.
 */
const BotEditorView = lazyScreen('BotEditorView');
const NewBotView = lazyScreen('NewBotView');
const ChannelImportView = lazyScreen('ChannelImportView');
const ChannelRolesView = lazyScreen('ChannelRolesView');
const EditChannelView = lazyScreen('EditChannelView');
const AddMembersView = lazyScreen('AddMembersView');
const EditGroupView = lazyScreen('EditGroupView');
const EditUsernameView = lazyScreen('EditUsernameView');

interface EditorPaneProps {
  target: EditorTarget;
  onBack: () => void;
}

/** The editor that the right pane of the wide layout shows. */
export function EditorPane({ target, onBack }: EditorPaneProps): ReactElement {
  // Shared by all editors, so each of them has the same way out of the pane.
  const pane = { embedded: true, onBack };
  // There is no default: with strict checks, a new screen in EditorTarget without a case here
  // fails to compile, because the function must return an element.
  switch (target.screen) {
    case 'editChannel':
      return <EditChannelView channelId={target.channelId} {...pane} />;
    case 'channelRoles':
      return <ChannelRolesView channelId={target.channelId} {...pane} />;
    case 'channelImport':
      return <ChannelImportView channelId={target.channelId} {...pane} />;
    case 'editGroup':
      return <EditGroupView roomId={target.roomId} {...pane} />;
    case 'addMembers':
      return <AddMembersView roomId={target.roomId} {...pane} />;
    case 'botEditor':
      // The only editor that gets a seed besides its id, made from the bot that the target
      // carries.
      return <BotEditorView botId={target.bot.id} seed={botEditorSeed(target.bot)} {...pane} />;
    case 'editUsername':
      return <EditUsernameView {...pane} />;
    case 'newBot':
      return <NewBotView {...pane} />;
  }
}
