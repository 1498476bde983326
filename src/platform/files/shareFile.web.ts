/** Most browsers on a computer have no share sheet. */
export const canShareFiles = async () => false;

export const shareFile = () => Promise.reject(new Error('No share sheet'));
