/**
 * Misbehaviour by hand, for example from the console of a browser on the same machine:
 *
 *   fetch('/dev/faults', { method: 'POST', body: JSON.stringify({ do: 'cut' }) })
 *
 *   { do: 'cut', user? }             closes the transport under everybody, or under one user
 *   { do: 'slow', ms }               everything from the server is that much longer under way
 *   { do: 'refuse', type, errors, retryable? }
 *                                    the next request of the type fails with these codes
 *   { do: 'hold', type }             answers to the type wait
 *   { do: 'release', type }          and go out together
 *   { do: 'drop', type }             requests of the type are carried out, their answers get lost
 *   { do: 'repeat', type }           answers to a request, or events, of the type come twice
 *   { do: 'swallowWebSockets' }      no new WebSocket opens, and nobody says why
 *   { do: 'blankCaptcha' }           the captcha's page never shows its widget
 *   { do: 'refusePhoto' }            the next photo is answered with an error
 *   { do: 'breakUpload' }            the next upload breaks off half-way
 *   { do: 'holdVideos' }             uploaded videos can't be played yet
 *   { do: 'releaseVideos' }          and now they can
 *   { do: 'delayUploads', ms }       answers to uploads take that much longer
 *   { do: 'restartMediaServer', ms? }
 *                                    everybody in a call loses their media, and gets none for so long
 *   { do: 'cutMedia', user }         breaks the user's line to the media server
 *   { do: 'quality', user, quality } the user's line is said to be 'good', 'poor' or 'lost'
 *   { do: 'refuseMedia' }            calls get no media
 *   { do: 'shortGrants', ms }        permissions to join a call's media expire so soon; 0: at once
 *   { do: 'clear' }                  ends all of the above
 *
 *   { do: 'invitations', mode }      'off', 'open' (nobody needs a key), 'entry' (a key lets one in) or
 *                                    'registration'
 *   { do: 'captcha', on }            every number needs the captcha; +70000000010 always does
 *   { do: 'account', user, admitted?, phoneConfirmed? }
 *                                    closes or opens a gate for the user, who connects anew
 */
import type { Backend } from '../backend';
import {
  between,
  exactly,
  filledText,
  flag,
  id,
  listOf,
  Malformed,
  oneOf,
  optional,
  record,
  type Fields,
  type Values,
} from '../check';
import type { InvitationMode } from '../world/records';

const command =
  <V extends object>(fields: Fields<V>, run: (values: Values<V>, backend: Backend) => unknown) =>
  (name: string, payload: unknown, backend: Backend) =>
    run(record({ do: exactly(name), ...fields })(payload, '') as unknown as Values<V>, backend);

const type = filledText;

const commands: Record<string, ReturnType<typeof command>> = {
  cut: command({ user: optional(id) }, ({ user }, { faults }) => faults.cut(user)),
  slow: command({ ms: between(0, 60_000) }, ({ ms }, { faults }) => (faults.latencyMs = ms)),
  refuse: command(
    { type, errors: listOf(filledText), retryable: optional(flag) },
    ({ type, errors, retryable }, { faults }) => faults.refuseNext(type, errors, { retryable }),
  ),
  hold: command({ type }, ({ type }, { faults }) => faults.holdAnswers(type)),
  release: command({ type }, ({ type }, { faults }) => faults.releaseAnswers(type)),
  drop: command({ type }, ({ type }, { faults }) => faults.dropAnswers(type)),
  repeat: command({ type }, ({ type }, { faults }) => faults.repeat(type)),
  swallowWebSockets: command({}, (_, { faults }) => (faults.swallowsWebSockets = true)),
  blankCaptcha: command({}, (_, { faults }) => (faults.captchaIsBlank = true)),
  refusePhoto: command({}, (_, { faults }) => faults.refuseNextPhoto()),
  breakUpload: command({}, (_, { faults }) => faults.breakNextUpload()),
  holdVideos: command({}, (_, { faults }) => faults.holdVideos()),
  releaseVideos: command({}, (_, { faults }) => faults.releaseVideos()),
  delayUploads: command({ ms: between(0, 600_000) }, ({ ms }, { faults }) =>
    faults.delayUploads(ms),
  ),
  restartMediaServer: command({ ms: optional(between(0, 600_000)) }, ({ ms }, { faults }) =>
    faults.calls.restartMediaServer(ms),
  ),
  cutMedia: command({ user: id }, ({ user }, { faults }) => faults.calls.cutMedia(user)),
  quality: command(
    { user: id, quality: oneOf('excellent', 'good', 'poor', 'lost') },
    ({ user, quality }, { faults }) => faults.calls.setQuality(user, quality),
  ),
  refuseMedia: command({}, (_, { faults }) => (faults.calls.refusesMedia = true)),
  shortGrants: command(
    { ms: between(0, 3_600_000) },
    ({ ms }, { faults }) => (faults.calls.grantLifeMs = ms),
  ),
  clear: command({}, (_, { faults }) => faults.clear()),

  invitations: command(
    { mode: oneOf<InvitationMode>('off', 'open', 'entry', 'registration') },
    ({ mode }, { world }) => (world.invitationMode = mode),
  ),
  captcha: command({ on: flag }, ({ on }, { codes }) => (codes.captchaForAll = on)),
  account: command(
    { user: id, admitted: optional(flag), phoneConfirmed: optional(flag) },
    ({ user, ...gates }, { world, faults }) => {
      const person = world.people.get(user);
      if (!person) throw new Malformed('user is nobody');
      Object.assign(person, gates);
      faults.cut(user);
    },
  ),
};

export const runCommand = (payload: unknown, backend: Backend) => {
  const { do: name } = payload as { do?: string };
  if (!name || !Object.hasOwn(commands, name)) throw new Malformed('do is not a known command');
  commands[name](name, payload, backend);
};
