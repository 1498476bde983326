export { NameScreen as default } from '@/session/screens/NameScreen';
