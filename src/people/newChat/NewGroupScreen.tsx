export { NotBuiltYet as NewGroupScreen } from '@/ui/layout/NotBuiltYet';
