/** What a call needs while the user looks at something else. */
export type CallNeed = 'nothing' | 'timers' | 'timers and media';
