/** On wide screens a story is a card, and its neighbours peek out on both sides. */
export const STORY_CARD = {
  /** Width by height. */
  aspect: 9 / 16,
  topGutter: 24,
  bottomGutter: 76,
  maxCardH: 960,
  /** The least room beside the card. */
  minSide: 120,
  /** Between neighbouring cards. */
  gap: 16,
  /** How much of each neighbour shows. */
  peek: 96,
} as const;

export const storyCardLayout = (width: number, height: number) => {
  const { aspect, topGutter, bottomGutter, maxCardH, minSide, gap, peek } = STORY_CARD;
  const room = width - 2 * minSide;
  const tallest = Math.min(height - topGutter - bottomGutter, maxCardH);
  const fits = Math.round(tallest * aspect) <= room;
  const cardW = fits ? Math.round(tallest * aspect) : room;
  const cardH = fits ? tallest : Math.round(room / aspect);
  const clipW = Math.min(cardW + 2 * (gap + peek), width);
  return {
    cardW,
    cardH,
    /** The strip in which the cards can be seen. */
    clipW,
    /** From one card to the next. */
    slideW: cardW + gap,
    stageLeft: Math.round((width - clipW) / 2),
    cardLeft: Math.round((width - cardW) / 2),
    cardTop: topGutter,
    /** From the strip's edge to the card's. */
    reelInset: Math.round((clipW - cardW) / 2),
  };
};

const NEIGHBOUR = { opacity: 0.45, scale: 0.92 };

/** Of a card that is `away` steps from the middle. */
export const cardLook = (away: number) => {
  'worklet';
  const share = Math.min(1, Math.abs(away));
  return {
    opacity: 1 - (1 - NEIGHBOUR.opacity) * share,
    scale: 1 - (1 - NEIGHBOUR.scale) * share,
  };
};
