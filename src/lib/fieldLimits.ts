/** How long the texts in input fields may get, in UTF-16 units like all lengths here. */
export const CHAT_TITLE_MAX = 128;
export const CHANNEL_DESCRIPTION_MAX = 255;
export const PROFILE_NAME_MAX = 64;
export const PROFILE_BIO_MAX = 70;
export const SEARCH_QUERY_MAX = 64;
export const BOT_NAME_MAX = 64;
export const BOT_DESCRIPTION_MAX = 512;
export const BOT_ABOUT_MAX = 120;
