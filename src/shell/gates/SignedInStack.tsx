import { Stack } from 'expo-router';

import { stackSwipeBackOptions } from '@/navigation/stackSwipeBackOptions';
import { headerBack } from '@/platform/headerBack';
import { JustOpened } from '@/ui/layout/JustOpened';

import { useHeaderOptions } from '../useHeaderOptions';

const modal = (title: string) => ({ title, presentation: 'modal' as const });

/** The phone's own header keeps its buttons off the edge by itself, and cuts off a title that is too long. */
const browserHeader = {
  headerTitleContainerStyle: { flexShrink: 1 },
  headerRightContainerStyle: { flexBasis: 'auto', flexShrink: 0, paddingEnd: 12 },
};

/** Said by the screen itself, it would come after a first frame with the other header. */
const OWN_HEADER = { headerShown: false };

/** What isn't listed is a plain screen of its own. */
export function SignedInStack() {
  const header = useHeaderOptions();
  return (
    <Stack
      // Around the headers, too, and for going back as well: the arrow of the screen below lies at the same place.
      layout={({ state, children }) => (
        <JustOpened opening={state.routes[state.index]?.key}>{children}</JustOpened>
      )}
      screenOptions={{
        ...header,
        ...stackSwipeBackOptions,
        headerBackButtonDisplayMode: 'minimal',
        headerLeft: headerBack,
        ...browserHeader,
        // Without a title of its own a screen would show the name of its route.
        title: '',
      }}
    >
      <Stack.Screen name="(tabs)" options={OWN_HEADER} />
      <Stack.Screen name="chat/[type]/[id]" options={OWN_HEADER} />
      <Stack.Screen name="channel/[id]" options={OWN_HEADER} />
      <Stack.Screen name="user/[id]" options={OWN_HEADER} />
      <Stack.Screen name="group/[id]" options={OWN_HEADER} />
      <Stack.Screen name="recent-calls" options={OWN_HEADER} />
      <Stack.Screen name="new-chat" options={modal('Новый чат')} />
      <Stack.Screen name="new-story" options={modal('Новая история')} />
      <Stack.Screen name="story-gallery" options={modal('Выберите файл')} />
      <Stack.Screen
        name="story"
        options={{ ...OWN_HEADER, presentation: 'containedModal', animation: 'fade' }}
      />
      <Stack.Screen name="new-group" options={modal('Новая группа')} />
      <Stack.Screen name="forward" options={modal('Переслать')} />
      <Stack.Screen name="report" options={modal('Пожаловаться')} />
      <Stack.Screen name="reactors" options={modal('Реакции')} />
      <Stack.Screen name="scheduled" options={{ title: 'Запланированные' }} />
    </Stack>
  );
}
