/*
 * Takes the id in the path as a room's, as `group` does.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const AddMembersView = lazyScreen('AddMembersView');

export default idScreen((id) => <AddMembersView roomId={id} />);
