export { NotBuiltYet as ReactorsScreen } from '@/ui/layout/NotBuiltYet';
