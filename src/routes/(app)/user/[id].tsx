/*
 * Shows a user by id, and passes on the handle from the parameters.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const UserProfileView = lazyScreen('UserProfileView');

export default idScreen((id, { handle }) => <UserProfileView userId={id} handle={handle} />);
