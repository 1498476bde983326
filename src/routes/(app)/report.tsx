export { ReportScreen as default } from '@/people/ReportScreen';
