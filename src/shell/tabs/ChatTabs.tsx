/*
 * Sets up the four main tabs with the app's own tab bar. The chats are declared third, yet they
 * open first, and back from another tab leads to them, because both settings follow the index
 * route.
 */
import Tabs, { type BottomTabBarProps } from 'expo-router/js-tabs';

import { useHeaderOptions } from '../useHeaderOptions';
import { TabBar } from './TabBar';

/**
 * The header from the shared options is turned off here, as for calls and settings; only contacts
 * keep it.
 */
const CHATS = { title: 'Чаты', headerShown: false };
const CONTACTS = { title: 'Контакты' };
const CALLS = { title: 'Звонки', headerShown: false };
const SETTINGS = { title: 'Настройки', headerShown: false };

/**
 * Stands outside the component, so the navigator gets the same function at each render.
 */
const renderTabBar = (props: BottomTabBarProps) => <TabBar {...props} />;

export function ChatTabs() {
  const header = useHeaderOptions();
  return (
    <Tabs
      initialRouteName="index"
      backBehavior="initialRoute"
      screenOptions={header}
      tabBar={renderTabBar}
    >
      <Tabs.Screen name="contacts" options={CONTACTS} />
      <Tabs.Screen name="calls" options={CALLS} />
      <Tabs.Screen name="index" options={CHATS} />
      <Tabs.Screen name="settings" options={SETTINGS} />
    </Tabs>
  );
}
