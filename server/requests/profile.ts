import { filledText, id, oneOf, optional, text } from '../check';
import { refusal, sessionRequest, type Session } from './request';
import { tellProfile } from '../live/profile';
import { isPhotoAddress, withPhoto } from '../world/photos';
import type { Person, ProfileFacts } from '../world/records';
import { managesGroup } from '../world/rights';

const LENGTHS = {
  name: [100, 'NAME_TOO_LONG'],
  lastname: [100, 'LASTNAME_TOO_LONG'],
  description: [1000, 'DESCRIPTION_TOO_LONG'],
  career: [200, 'CAREER_TOO_LONG'],
  logo: [2000, 'LOGO_TOO_LONG'],
} as const;

type Changes = ProfileFacts & Partial<Record<keyof typeof LENGTHS, string>>;

const isDate = (text: string) => {
  const date = new Date(`${text}T00:00Z`);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text);
};

const faultOf = (changes: Changes) => {
  if (!Object.keys(changes).length) return 'EMPTY_PAYLOAD';
  for (const field of Object.keys(LENGTHS) as (keyof typeof LENGTHS)[]) {
    const [longest, code] = LENGTHS[field];
    if ((changes[field]?.length ?? 0) > longest) return code;
  }
  if (changes.birthday && !isDate(changes.birthday)) return 'BAD_BIRTHDAY';
  if (changes.logo && !isPhotoAddress(changes.logo)) return 'BAD_LOGO';
};

const setPhoto = (person: Person, photo: string) => {
  person.avatar = photo || undefined;
  person.avatarLarge = person.avatar;
  if (photo) person.photos = withPhoto(person.photos, photo);
};

/** Profile requests have one code, not a list. */
const failure = (error: string) => ({ status: false, error });

const photoTarget = { targetType: oneOf('user', 'room'), id };

/** Whose photos these are, for those who may see them. */
const photoOwner = (
  { backend: { world }, person }: Session,
  target: { targetType: string; id: number },
) => {
  if (target.targetType === 'user') return world.people.get(target.id);
  const chat = world.findChat(person.id, { chatId: target.id, chatType: 'group' });
  return chat?.members.has(person.id) ? world.groups.get(target.id) : undefined;
};

export const profileRequests = {
  setProfile: sessionRequest(
    {
      name: optional(text),
      lastname: optional(text),
      description: optional(text),
      career: optional(text),
      birthday: optional(text),
      isMale: optional(oneOf('t', 'f')),
      logo: optional(text),
    },
    (changes: Changes, { backend, person }) => {
      const fault = faultOf(changes);
      if (fault) return failure(fault);
      const { name = person.name, lastname = person.lastname, logo, ...facts } = changes;
      Object.assign(person, { name, lastname, about: { ...person.about, ...facts } });
      if (logo !== undefined) setPhoto(person, logo);
      backend.accountChanged();
      tellProfile(backend, person);
      return { status: true };
    },
  ),

  getProfileForEdit: sessionRequest({}, (_, { person }) => {
    const { name, lastname, about, avatarLarge: logo = '' } = person;
    return { status: true, profile: { name, lastname, ...about, logo } };
  }),

  getProfilePhotos: sessionRequest(photoTarget, (target, session) => {
    const owner = photoOwner(session, target);
    if (!owner) return refusal('NOT_FOUND');
    return { status: true, photos: owner.photos.map((original) => ({ original })) };
  }),

  deleteProfilePhoto: sessionRequest({ ...photoTarget, url: filledText }, (target, session) => {
    const { backend, person } = session;
    const group = target.targetType === 'room' && backend.world.groups.get(target.id);
    const isOwn = group ? managesGroup(group, person.id) : target.id === person.id;
    const owner = isOwn && photoOwner(session, target);
    if (!owner) return failure('FORBIDDEN');
    owner.photos = owner.photos.filter((photo) => photo !== target.url);
    backend.accountChanged();
    return { status: true };
  }),
};
