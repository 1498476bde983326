export { NotBuiltYet as NewStoryScreen } from '@/ui/layout/NotBuiltYet';
