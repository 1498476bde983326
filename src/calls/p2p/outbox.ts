import { makeEnvelope, type P2pSignalContent, type P2pSignalEnvelope } from './envelope';

const REPEAT_MS = 3000;

const isDescription = ({ kind }: P2pSignalContent) => kind === 'offer' || kind === 'answer';
const wantsReply = ({ kind }: P2pSignalContent) => kind === 'offer' || kind === 'renegotiate';

/**
 * What this side says. The server may hand it to a line that has just died, and nobody hears of that: until there is
 * a reply, all that the other side may have missed is said again. Its inbox drops what it knows.
 */
export const createOutbox = (deliver: (envelope: P2pSignalEnvelope) => Promise<void>) => {
  const underWay = new Set<P2pSignalEnvelope>();
  let unheard: P2pSignalEnvelope[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;
  let sent = 0;

  const send = async (envelope: P2pSignalEnvelope) => {
    if (underWay.has(envelope)) return;
    underWay.add(envelope);
    await deliver(envelope);
    underWay.delete(envelope);
  };
  const repeat = () => unheard.forEach((envelope) => void send(envelope));
  const stop = () => clearInterval(timer);

  return {
    post(content: P2pSignalContent) {
      const envelope = makeEnvelope(++sent, content);
      unheard.push(envelope);
      void send(envelope);
      if (!wantsReply(content)) return;
      stop();
      timer = setInterval(repeat, REPEAT_MS);
    },
    repeat,
    /** An offer or answer of the other side follows on the last one of this side. */
    noteReply() {
      stop();
      unheard = unheard.slice(unheard.findLastIndex(isDescription) + 1);
    },
    stop,
  };
};
