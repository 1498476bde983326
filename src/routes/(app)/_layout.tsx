export { AppLayout as default } from '@/shell/gates/AppLayout';

/**
 * Lets a link straight to another screen have the tabs beneath it.
 */
export const unstable_settings = { initialRouteName: '(tabs)' };
