/** What an SVG picture needs within itself, since it may load nothing: the page's styles, fonts and pictures. */

const readAsDataUrl = async (url: string): Promise<string> => {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${url}: ${response.status}`);
  const file = await response.blob();
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
};

const fontFiles = new Map<string, Promise<string>>();

async function fontFile(url: string) {
  const file = fontFiles.get(url) ?? readAsDataUrl(url);
  fontFiles.set(url, file);
  try {
    return await file;
  } catch (error) {
    fontFiles.delete(url);
    throw error;
  }
}

const URL_IN_CSS = /url\("([^"]+)"\)/;

const withChildren = (element: HTMLElement) => [
  element,
  ...Array.from(element.querySelectorAll<HTMLElement>('*')),
];

const unquoted = (name: string) => name.trim().replace(/["']/g, '');

/** Every style of the page, with the fonts that the element uses. */
export async function styleSheetFor(element: HTMLElement) {
  const parts = withChildren(element).map((part) => getComputedStyle(part));
  const families = parts.flatMap(({ fontFamily, fontWeight }) =>
    fontFamily.split(',').map((family) => `${unquoted(family)} ${fontWeight}`),
  );
  const used = new Set(families);

  const rules = Array.from(document.styleSheets).flatMap((sheet) => Array.from(sheet.cssRules));
  const texts = rules.map(async (rule) => {
    if (!(rule instanceof CSSFontFaceRule)) return rule.cssText;
    const family = unquoted(rule.style.getPropertyValue('font-family'));
    const weight = rule.style.getPropertyValue('font-weight') || '400';
    const [, url] = URL_IN_CSS.exec(rule.cssText) ?? [];
    if (!used.has(`${family} ${weight}`)) return '';
    // Without one it is a font of the system.
    return url
      ? rule.cssText.replace(url, await fontFile(new URL(url, location.href).href))
      : rule.cssText;
  });
  return (await Promise.all(texts)).join('\n');
}

/** As large as it is shown: whole photos take long to pack and unpack. */
function pictureOf(image: HTMLImageElement) {
  const { naturalWidth, naturalHeight } = image;
  const shown = image.getBoundingClientRect();
  const cover = Math.max(shown.width / naturalWidth, shown.height / naturalHeight);
  const scale = Math.min(1, cover * devicePixelRatio);
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(naturalWidth * scale);
  canvas.height = Math.ceil(naturalHeight * scale);
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/webp', 0.95);
}

/** Puts the pictures that an element shows into its copy. */
export function embedPictures(element: HTMLElement, copy: HTMLElement) {
  const pictures = copy.querySelectorAll('img');
  element.querySelectorAll('img').forEach((image, i) => {
    pictures[i].src = image.naturalWidth > 0 ? pictureOf(image) : '';
  });
}
