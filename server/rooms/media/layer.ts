/** One stream that a client sends: a microphone, or a camera's picture in one of its sizes. */
export class Layer {
  lastAt = 0;
  wholePictureAskedAt = 0;

  private first = -1;
  private newest = -1;
  private rounds = 0;
  private received = 0;
  private before = { expected: 0, received: 0 };
  private senderReport = { time: 0, at: 0 };

  constructor(
    readonly ssrc: number,
    /** 0 is the smallest picture. */
    readonly size: number,
  ) {}

  note(sequence: number, now: number) {
    if (this.newest < 0) this.first = this.newest = sequence;
    const ahead = (sequence - this.newest) & 0xffff;
    if (ahead && ahead < 0x8000) {
      if (sequence < this.newest) this.rounds += 1;
      this.newest = sequence;
    }
    this.received += 1;
    this.lastAt = now;
  }

  noteSenderReport(time: number, at: number) {
    this.senderReport = { time, at };
  }

  /** What the sender has to know: how much was lost, and how old its last report is. */
  report(now: number) {
    const newest = this.rounds * 0x10000 + this.newest;
    const expected = newest - this.first + 1;
    const span = expected - this.before.expected;
    const lost = Math.max(0, span - (this.received - this.before.received));
    this.before = { expected, received: this.received };
    const share = span > 0 ? Math.floor((lost * 256) / span) : 0;
    const lostInAll = Math.min(0x7fffff, Math.max(0, expected - this.received));
    const { time, at } = this.senderReport;
    const delay = time ? Math.round((now - at) * 65.536) : 0;
    return [this.ssrc, (share << 24) | lostInAll, newest, 0, time, delay];
  }
}
