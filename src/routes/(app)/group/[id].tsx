/*
 * Shows a group's profile; its id is a room's for the view.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const GroupProfileView = lazyScreen('GroupProfileView');

export default idScreen((id) => <GroupProfileView roomId={id} />);
