export { UnknownAddress as default } from '@/shell/landings/UnknownAddress';
