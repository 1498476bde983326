export { HandleLanding as default } from '@/shell/landings/HandleLanding';
