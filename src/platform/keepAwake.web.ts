/** Nothing: a computer's screen stays lit for longer than a take. */
export const keepAwake = async (_tag: string, _isOn: boolean) => {};
