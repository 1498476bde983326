export { InviteScreen as default } from '@/session/screens/InviteScreen';
