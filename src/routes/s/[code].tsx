export { ShortCodeLanding as default } from '@/shell/landings/ShortCodeLanding';
