export { NewGroupScreen as default } from '@/people/NewGroupScreen';
