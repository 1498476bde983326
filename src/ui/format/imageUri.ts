/** Every picture address from the server goes through this before it is shown. */
export function normalizeImageUri(uri: string | null | undefined) {
  const address = uri?.trim();
  if (!address) return null;
  if (address.startsWith('//')) return `https:${address}`;
  if (address.startsWith('http://')) return `https://${address.slice('http://'.length)}`;
  return address;
}
