export { SettingsScreen as default } from '@/bots-settings/settings/SettingsScreen';
