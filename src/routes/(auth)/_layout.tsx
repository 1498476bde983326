export { AuthLayout as default } from '@/session/screens/AuthLayout';
