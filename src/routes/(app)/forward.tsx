export { ForwardScreen as default } from '@/messages/ForwardScreen';
