import type { MediaDescription, SessionDescription } from 'sdp-transform';

/** What packets tell about themselves beside their payload. */
export const EXTENSIONS = {
  mid: 'urn:ietf:params:rtp-hdrext:sdes:mid',
  layer: 'urn:ietf:params:rtp-hdrext:sdes:rtp-stream-id',
  level: 'urn:ietf:params:rtp-hdrext:ssrc-audio-level',
};

const CODECS = { audio: 'opus', video: 'vp8' };

export const isSent = ({ direction }: MediaDescription) =>
  direction === 'sendonly' || direction === 'sendrecv';

export const midOf = (line: MediaDescription) => String(line.mid);

export const codecOf = ({ type, rtp }: MediaDescription) => {
  const wanted = type === 'audio' ? CODECS.audio : CODECS.video;
  const found = rtp.find(({ codec }) => codec.toLowerCase() === wanted);
  if (!found) throw new Error(`The client offers no ${wanted}`);
  return found;
};

const codecLines = (line: MediaDescription) => {
  const { payload, codec, rate, encoding } = codecOf(line);
  const settings = line.fmtp.find((entry) => entry.payload === payload);
  const feedback = ['goog-remb', 'ccm fir', 'nack', 'nack pli'];
  return [
    `a=rtpmap:${payload} ${codec}/${rate}${encoding ? `/${encoding}` : ''}`,
    ...(settings ? [`a=fmtp:${payload} ${settings.config}`] : []),
    ...(line.type === 'video' ? feedback.map((kind) => `a=rtcp-fb:${payload} ${kind}`) : []),
  ];
};

/** On every line: what one answer leaves out, the browser leaves out of its next offers. */
const extensionLines = ({ ext = [] }: MediaDescription) =>
  ext
    .filter(({ uri }) => Object.values(EXTENSIONS).includes(uri))
    .map(({ value, uri }) => `a=extmap:${value} ${uri}`);

const transportLines = (own: SessionDescription, mid: string, isFirst: boolean) => {
  const [line] = own.media;
  const print = line.fingerprint ?? own.fingerprint;
  const candidates = (line.candidates ?? []).map(
    ({ foundation, component, transport, priority, ip, port, type }) =>
      `a=candidate:${foundation} ${component} ${transport} ${priority} ${ip} ${port} typ ${type}`,
  );
  return [
    'c=IN IP4 0.0.0.0',
    `a=mid:${mid}`,
    `a=ice-ufrag:${line.iceUfrag ?? own.iceUfrag}`,
    `a=ice-pwd:${line.icePwd ?? own.icePwd}`,
    `a=fingerprint:${print?.type} ${print?.hash}`,
    `a=setup:${line.setup ?? own.setup}`,
    ...(isFirst ? [...candidates, 'a=end-of-candidates'] : []),
  ];
};

/** Answers every line of an offer; `describe` says who sends what on a line of sound or picture. */
export const writeAnswer = (
  { media }: SessionDescription,
  own: SessionDescription,
  id: number,
  describe: (line: MediaDescription) => string[],
) => {
  const mids: string[] = [];
  const lines = media.flatMap((line) => {
    const mid = midOf(line);
    // A line that the client has given up. One that it bundles has no port of its own, either.
    if (line.port === 0 && !(line as { bundleOnly?: string }).bundleOnly) {
      const head = `m=${line.type} 0 ${line.protocol} ${line.payloads ?? '0'}`;
      return [head, 'c=IN IP4 0.0.0.0', `a=mid:${mid}`, 'a=inactive'];
    }
    mids.push(mid);
    const transport = transportLines(own, mid, mids.length === 1);
    if (line.type === 'application') {
      const head = 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel';
      return [head, ...transport, 'a=sctp-port:5000', 'a=max-message-size:262144'];
    }
    return [
      `m=${line.type} 9 UDP/TLS/RTP/SAVPF ${codecOf(line).payload}`,
      ...[...transport, 'a=rtcp-mux', 'a=rtcp-rsize'],
      ...[...codecLines(line), ...extensionLines(line), ...describe(line)],
    ];
  });
  return [
    ...['v=0', `o=- ${Date.now()} ${id} IN IP4 127.0.0.1`, 's=-', 't=0 0'],
    ...[`a=group:BUNDLE ${mids.join(' ')}`, 'a=msid-semantic: WMS *', ...lines, ''],
  ].join('\r\n');
};
