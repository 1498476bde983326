/** What a report can be about, in the order in which the user is asked. */
export const REPORT_CATEGORIES = [
  { reason: 'spam', label: 'Спам' },
  { reason: 'violence', label: 'Насилие' },
  { reason: 'pornography', label: 'Порнография' },
  { reason: 'child_abuse', label: 'Детская безопасность' },
  { reason: 'fraud', label: 'Мошенничество' },
  { reason: 'drugs', label: 'Наркотики' },
  { reason: 'personal_details', label: 'Персональные данные' },
  { reason: 'extremism', label: 'Экстремизм' },
  { reason: 'other', label: 'Другое' },
] as const;

export type ReportReason = (typeof REPORT_CATEGORIES)[number]['reason'];

export const REPORT_COMMENT_MAX = 500;

export const normalizeReportComment = (text?: string) =>
  text?.trim().slice(0, REPORT_COMMENT_MAX) || undefined;

/** The other reasons speak for themselves. */
export const reportCommentFor = (reason: ReportReason, text?: string) =>
  reason === 'other' ? normalizeReportComment(text) : undefined;
