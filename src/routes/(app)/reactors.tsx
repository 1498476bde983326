export { ReactorsScreen as default } from '@/conversation/reactors/ReactorsScreen';
