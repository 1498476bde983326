// A phone has its font.
export {};
