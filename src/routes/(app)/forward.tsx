export { ForwardScreen as default } from '@/messages/forwarding/ForwardScreen';
