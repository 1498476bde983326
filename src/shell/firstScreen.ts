// What the router would otherwise run only while it draws.
import '@/chats/list/ChatsScreen';
import './gates/AppLayout';
import './RootLayout';
import './tabs/TabsLayout';
