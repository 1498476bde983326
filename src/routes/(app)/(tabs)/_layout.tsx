export { TabsLayout as default } from '@/shell/tabs/TabsLayout';

/**
 * Has to name a route of this folder; `index` holds the chats.
 */
export const unstable_settings = { initialRouteName: 'index' };
