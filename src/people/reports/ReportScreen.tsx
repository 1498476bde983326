export { NotBuiltYet as ReportScreen } from '@/ui/layout/NotBuiltYet';
