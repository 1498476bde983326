export { ReactorsScreen as default } from '@/conversation/ReactorsScreen';
