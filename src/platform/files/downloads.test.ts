/*
 * Runs the phone's download against a map in place of the disk, to see what lies there after a
 * broken, a first and a repeated download.
 */
import type * as downloads from './downloads';

/** The files of a phone, by name. */
const files = vi.hoisted(() => new Map<string, string>());

vi.mock('./fileAddress', () => ({ fileAddress: (address: string) => address }));
vi.mock('expo-file-system', () => {
  class File {
    constructor(
      _folder: unknown,
      readonly uri: string,
    ) {}
    /**
     * The folder is ignored and the name serves as the address, so the map's keys are bare file
     * names.
     */
    get exists() {
      return files.has(this.uri);
    }
    delete() {
      files.delete(this.uri);
    }
    async move(to: File) {
      files.set(to.uri, files.get(this.uri)!);
      files.delete(this.uri);
    }
    static async downloadFileAsync(address: string, to: File) {
      files.set(to.uri, 'half');
      // Nobody may find the file while it is still coming.
      expect([...files.keys()]).not.toContain('1.jpg');
      // Breaks off with half a file written, which the download then has to delete for the map to
      // end up empty.
      if (address === 'broken') throw new Error('broken off');
      files.set(to.uri, `all of ${address}`);
    }
  }
  return { File, Paths: { cache: 'cache' } };
});

test('a file stands under its name only as a whole', async () => {
  const { downloadOnce } = await vi.importActual<typeof downloads>('./downloads.ts');
  await expect(downloadOnce('broken', '1.jpg')).rejects.toThrow('broken off');
  expect(files.size).toBe(0);
  // The second round finds the name taken and fetches nothing, so the content stays that of
  // `first`.
  for (const address of ['first', 'second']) await downloadOnce(address, '1.jpg');
  expect([...files]).toEqual([['1.jpg', 'all of first']]);
});
