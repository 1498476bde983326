import { useState } from 'react';

import {
  buildDayOptions,
  composeScheduleDate,
  formatScheduleAt,
  type ScheduleDayOption,
  type ScheduleErrorCode,
  schedulePresets,
  splitScheduleDate,
  validateScheduleDate,
} from '@/messages/scheduled/rules';

interface Choice {
  /** Counted from today. */
  day: number;
  hour: number;
  minute: number;
}

const choiceOf = (scheduleDate: number, days: ScheduleDayOption[]): Choice => {
  const { dayStartMs, hour, minute } = splitScheduleDate(scheduleDate);
  const day = days.findIndex(({ startMs }) => startMs === dayStartMs);
  return { day: Math.max(0, day), hour, minute };
};

/** All that is offered hangs on the moment in which the panel was opened. */
const optionsAt = (now: number) => ({
  now,
  nowSeconds: Math.floor(now / 1000),
  days: buildDayOptions(now),
  presets: schedulePresets(now),
});

/** The moment that is being chosen. `initial` is a proposal in Unix seconds; one that has passed is none. */
export const useSendTime = (initial = 0) => {
  const [{ now, nowSeconds, days, presets }] = useState(() => optionsAt(Date.now()));
  const [choice, setChoice] = useState(() => {
    const proposed = presets.at(0)?.scheduleDate ?? nowSeconds + 3600;
    return choiceOf(initial > nowSeconds ? initial : proposed, days);
  });
  const [error, setError] = useState<ScheduleErrorCode | null>(null);
  const chosen = composeScheduleDate(days[choice.day].startMs, choice.hour, choice.minute);

  const choose = (part: Partial<Choice>) => {
    setChoice((held) => ({ ...held, ...part }));
    setError(null);
  };
  return {
    days,
    presets,
    choice,
    choose,
    choosePreset: (scheduleDate: number) => choose(choiceOf(scheduleDate, days)),
    label: formatScheduleAt(chosen, now),
    error,
    /** The chosen time in Unix seconds; null, with an error to show, when nothing can be sent then. */
    confirm: () => {
      const check = validateScheduleDate(chosen, nowSeconds);
      setError(check.ok ? null : check.error);
      return check.ok ? check.scheduleDate : null;
    },
  };
};
