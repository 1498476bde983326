export { ChooseUsernameStep as default } from '@/session/screens/ChooseUsernameStep';
