export { NotBuiltYet as NewChannelScreen } from '@/ui/layout/NotBuiltYet';
