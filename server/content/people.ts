import type { BotContent, ChannelContent, GroupContent, PersonContent } from './types';

export const people: PersonContent[] = [
  {
    id: 1,
    phone: '+70000000001',
    name: 'Аня Верескова',
    handle: 'anya_veresk',
    seenMinutesAgo: 2,
    earlierPhotos: ['sea-sail', 'sunflowers'],
  },
  {
    id: 2,
    phone: '+70000000002',
    name: 'Максим Дроздов',
    handle: 'max_drozd',
    seenMinutesAgo: 9,
    earlierPhotos: ['misty-mountains', 'night-city', 'cat-on-sill'],
  },
  { id: 3, phone: '+70000000003', name: 'Елена Верескова', answers: true, seenMinutesAgo: 0 },
  { id: 4, phone: '+70000000004', name: 'Николай Вересков', seenMinutesAgo: 140 },
  {
    id: 5,
    phone: '+70000000005',
    name: 'Даша Верескова',
    handle: 'dasha_ne_spit',
    answers: true,
    seenMinutesAgo: 0,
  },
  {
    id: 6,
    phone: '+70000000006',
    name: 'Лёша Рябинин',
    handle: 'lesha_ryabina',
    answers: true,
    seenMinutesAgo: 4,
    earlierPhotos: ['tent'],
  },
  {
    id: 7,
    phone: '+70000000007',
    name: 'Катя Лисовская',
    handle: 'katya_lis',
    answers: true,
    seenMinutesAgo: 0,
  },
  {
    id: 8,
    phone: '+70000000008',
    name: 'Тимур Валеев',
    handle: 'tvaleev',
    answers: true,
    seenMinutesAgo: 21,
  },
  {
    id: 9,
    phone: '+70000000009',
    name: 'Ольга Ветлугина',
    handle: 'olga_vetl',
    seenMinutesAgo: 33,
  },
  { id: 10, name: 'Глеб Ясенев', handle: 'gleb_yasen', answers: true, seenMinutesAgo: 190 },
  { id: 11, name: 'Тамара Ильинична', answers: true, seenMinutesAgo: 1500 },
  { id: 12, name: 'Артём Зимин', answers: true, seenMinutesAgo: 0 },
];

export const groups: GroupContent[] = [
  { id: 101, name: 'Семья', owner: 3, members: [1, 2, 3, 4, 5, 11], earlierPhotos: ['cake'] },
  {
    id: 102,
    name: 'Поход без нытья',
    owner: 6,
    members: [1, 2, 5, 6, 7, 10],
    earlierPhotos: ['lake-sunset', 'forest-road'],
  },
  { id: 103, name: 'Плющик: команда', owner: 9, members: [1, 8, 9, 12] },
];

export const channels: ChannelContent[] = [
  {
    id: 201,
    title: 'Тихие маршруты',
    description:
      'Куда уехать на выходные, чтобы не встретить там весь город. Маршруты, карты, честные отзывы о комарах.',
    handle: 'tihie_marshruty',
    owner: 6,
    admins: [10],
    subscribers: [1, 2, 4, 5, 6, 7, 10, 12],
  },
  {
    id: 202,
    title: 'Плющик',
    description:
      'Приложение, которое помнит о ваших цветах. Новости, советы по уходу и немного ботаники.',
    handle: 'plushik_app',
    owner: 9,
    admins: [1],
    staff: [8],
    subscribers: [1, 3, 7, 8, 9, 11, 12],
  },
  {
    id: 203,
    title: 'Каждый день по кадру',
    description: 'Одна фотография в день, что бы ни случилось.',
    handle: 'po_kadru',
    owner: 1,
    admins: [2],
    staff: [7],
    subscribers: [1, 2, 5, 7, 10],
  },
];

export const bots: BotContent[] = [
  {
    id: 301,
    name: 'Поливайка',
    handle: 'polivaika_bot',
    owner: 8,
    about: 'Напоминает полить цветы',
    description:
      'Скажите, какие растения у вас живут, и я напомню, когда их поливать.\n\nНачните с команды /add.',
    commands: [
      { command: 'start', description: 'Начать сначала' },
      { command: 'today', description: 'Кого полить сегодня' },
      { command: 'add', description: 'Добавить растение' },
      { command: 'list', description: 'Все мои растения' },
      { command: 'help', description: 'Что я умею' },
    ],
  },
];
