export { PhoneRequiredScreen as default } from '@/session/screens/PhoneRequiredScreen';
