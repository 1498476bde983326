/** What an import brings over from elsewhere, oldest first. */
import { photo } from './media';
import type { Line } from './types';

type ImportedPost = Pick<Line, 'text' | 'media'>;

const post = (text: string, ...scenes: string[]): ImportedPost => ({
  text,
  media: scenes.length ? scenes.map((scene) => photo(scene)) : undefined,
});

export const archive: ImportedPost[] = [
  post('Начинаем! Здесь будет всё, что не поместилось в блокнот.'),
  post('Первое правило сборов: если вещь «на всякий случай», она остаётся дома.'),
  post('Утро первого дня. Кофе был, но недолго.', 'misty-mountains:11'),
  post('Дождь третий день. Зато в кофейне у вокзала появились сырники.'),
  post('Спросили, чем мы фотографируем. Телефоном, и терпением.', 'lake-sunset:12'),
  post('Карта старых мельниц готова. Отметили одиннадцать, до шести можно доехать на велосипеде.'),
  post('Две мельницы из одиннадцати видно с этой дороги.', 'forest-road:13', 'forest-road:14'),
  post('Спасибо всем, кто пришёл в субботу! Термос с синей крышкой ждёт хозяина.'),
  post('', 'tent:15'),
  post('Хозяин термоса нашёлся. Термос с красной крышкой тоже чей-то.'),
  post('Ответ на главный вопрос недели: да, с собаками можно.'),
  post('Ушли в небольшой отпуск. Вернёмся с новыми маршрутами.', 'sea-sail:16'),
  post('Вернулись. Маршрутов три, клещей ноль.'),
  post('Дальше пишем уже здесь.'),
];

/** What appears there while the import follows it. */
export const news: ImportedPost[] = [
  post('Проверяем: видно нас в новом месте?'),
  post('Закат сегодня в 20:40, сбор у причала в 20:00.', 'lake-sunset:17'),
  post('Причал переехал. Сбор там же, где вчера был причал.'),
];
