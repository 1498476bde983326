/*
 * Edits a group, whose id the view takes as a room's.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const EditGroupView = lazyScreen('EditGroupView');

export default idScreen((id) => <EditGroupView roomId={id} />);
