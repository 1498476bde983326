export type DeliveryMode = 'SMS' | 'CALL';

/** No message ever leaves this server, so the code is always the same. */
const CODE = '1111';
const MAX_TRIES = 5;

/** Numbers that play what real ones seldom do. */
const SPECIAL_NUMBERS: Record<string, Partial<PhoneLimits>> = {
  '+70000000010': { needCaptcha: true },
  '+70000000011': { smsAllowed: false },
  '+70000000012': { smsAllowed: false, callAllowed: false },
  '+70000000013': { smsAllowed: false, callAllowed: false, inFraudulentPool: true },
};

interface PhoneLimits {
  smsAllowed: boolean;
  callAllowed: boolean;
  inFraudulentPool: boolean;
  needCaptcha: boolean;
}

/** The codes under way. */
export class SignInCodes {
  /** Every number needs the captcha. */
  captchaForAll = false;

  private readonly sent = new Map<string, { mode: DeliveryMode; tries: number }>();

  limitsOf(phone: string): PhoneLimits {
    return {
      smsAllowed: true,
      callAllowed: true,
      inFraudulentPool: false,
      needCaptcha: this.captchaForAll,
      ...SPECIAL_NUMBERS[phone],
    };
  }

  send(phone: string, mode: DeliveryMode) {
    this.sent.set(phone, { mode, tries: 0 });
  }

  /** The complaint as the sign-in screens know it, or nothing when the code is right. */
  faultOf(phone: string, code: string, mode: DeliveryMode) {
    const sent = this.sent.get(phone);
    if (sent && sent.tries >= MAX_TRIES) return 'error_exceed_limit';
    if (sent?.mode === mode && code === CODE) return undefined;
    if (sent) sent.tries += 1;
    return 'error_doesnt_match';
  }

  use(phone: string) {
    this.sent.delete(phone);
  }
}
