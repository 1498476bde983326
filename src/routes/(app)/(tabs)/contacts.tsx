export { ContactsScreen as default } from '@/people/ContactsScreen';
