export { NotBuiltYet as StoryScreen } from '@/ui/layout/NotBuiltYet';
