import Tabs from 'expo-router/js-tabs';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { selectBadgeChatsCount } from '@/chats/selectors/chatList';
import { useAppSelector } from '@/store/hooks';
import { reportTabPressLatency } from '@/sync/resumeLatency';
import { Badge } from '@/ui/controls';
import { pluralRu } from '@/ui/format/plural';
import { useTheme } from '@/ui/theme';

import { useHeaderOptions } from '../useHeaderOptions';
import { ChatsTitle } from './ChatsTitle';
import { NewChatButton, NewStoryButton } from './headerButtons';
import { tabOptions } from './tabOptions';

/** Room for the labels of the largest text size. */
const BAR_HEIGHT = 60;

const CONTACTS = tabOptions('Контакты', 'users');
const CALLS = { ...tabOptions('Звонки', 'phone'), headerShown: false };
const SETTINGS = { ...tabOptions('Настройки', 'settings'), headerShown: false };

const UNREAD_CHATS = ['непрочитанный чат', 'непрочитанных чата', 'непрочитанных чатов'] as const;

const chatsTab = (unread: number) => ({
  ...tabOptions('Чаты', 'message-circle', <Badge count={unread} />),
  tabBarAccessibilityLabel:
    unread > 0 ? `Чаты, ${unread} ${pluralRu(unread, UNREAD_CHATS)}` : undefined,
  headerTitle: () => <ChatsTitle />,
  headerTitleAlign: 'center' as const,
  headerLeft: () => <NewChatButton />,
  headerRight: () => <NewStoryButton />,
});

export function ChatTabs() {
  const { color } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const header = useHeaderOptions();
  const unread = useAppSelector(selectBadgeChatsCount);
  return (
    <Tabs
      initialRouteName="index"
      backBehavior="initialRoute"
      screenListeners={{ tabPress: reportTabPressLatency }}
      screenOptions={{
        ...header,
        tabBarLabelPosition: 'below-icon',
        tabBarStyle: {
          height: BAR_HEIGHT + bottom,
          paddingTop: 4,
          backgroundColor: color.surface,
          borderTopColor: color.border,
        },
      }}
    >
      <Tabs.Screen name="contacts" options={CONTACTS} />
      <Tabs.Screen name="calls" options={CALLS} />
      <Tabs.Screen name="index" options={chatsTab(unread)} />
      <Tabs.Screen name="settings" options={SETTINGS} />
    </Tabs>
  );
}
