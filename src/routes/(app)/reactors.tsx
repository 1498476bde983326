export { ReactorsScreen as default } from '@/bubble/reactors/ReactorsScreen';
