export { NotBuiltYet as ForwardScreen } from '@/ui/layout/NotBuiltYet';
