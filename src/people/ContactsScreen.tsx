export { NotBuiltYet as ContactsScreen } from '@/ui/layout/NotBuiltYet';
