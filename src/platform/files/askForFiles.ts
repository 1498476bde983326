/** The browser's own window for choosing files; none when it is closed. Only files for the browser import this. */
export const askForFiles = async (accept: string, { multiple = false } = {}) => {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', multiple, accept });
  await new Promise((resolve) => {
    input.addEventListener('change', resolve);
    input.addEventListener('cancel', resolve);
    input.click();
  });
  return Array.from(input.files ?? []);
};
