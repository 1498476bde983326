/** The pages that the conversations link to, as a visitor would find them. */
interface LinkedPage {
  title?: string;
  description?: string;
  siteName?: string;
  /** The name of a picture that the server draws. */
  photo?: string;
}

/** By address, without what follows a question mark. */
export const linkedPages: Record<string, LinkedPage> = {
  'https://example.org/karty/tihoe': {
    siteName: 'Тропы и озёра',
    title: 'Озеро Тихое: кольцевой маршрут на два дня',
    description: '14 км вокруг озера, места для палаток, родник и пляж. Карта и трек.',
    photo: 'lake-sunset',
  },
  'https://example.com/kvartira/2417': {
    siteName: 'Квартиры у реки',
    title: 'Двухкомнатная, 58 м², окна на реку',
    description: 'Кухня 14 метров, балкон, без посредников. Можно с животными.',
    photo: 'night-city',
  },
  'https://example.com/stati/kak-risovat-teni': {
    siteName: 'Карандаш',
    title: 'Как рисовать тени: семь простых упражнений',
  },
};
