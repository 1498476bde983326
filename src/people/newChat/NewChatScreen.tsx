export { NotBuiltYet as NewChatScreen } from '@/ui/layout/NotBuiltYet';
