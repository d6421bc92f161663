interface RegleTelephone {
  indicatif: string;
  /** How people of the country write a number. */
  forme: string;
  /** A mobile number typed that way; the group is what follows the country code. */
  mobile: RegExp;
}

const CAMEROUN: RegleTelephone = { indicatif: "237", forme: "6 XX XX XX XX", mobile: /^(6\d{8})$/ };

const REGLES_TELEPHONE: Readonly<Record<string, RegleTelephone>> = {
  CM: CAMEROUN,
  GA: { indicatif: "241", forme: "7X XX XX XX", mobile: /^0?([67]\d{7})$/ },
  CG: { indicatif: "242", forme: "06 XXX XX XX", mobile: /^(0[4-6]\d{7})$/ },
  TD: { indicatif: "235", forme: "6X XX XX XX", mobile: /^([679]\d{7})$/ },
  CF: { indicatif: "236", forme: "7X XX XX XX", mobile: /^(7\d{7})$/ },
  GQ: { indicatif: "240", forme: "2XX XXX XXX", mobile: /^([235]\d{8})$/ },
  CI: { indicatif: "225", forme: "07 XX XX XX XX", mobile: /^(0[157]\d{8})$/ },
  BJ: { indicatif: "229", forme: "01 XX XX XX XX", mobile: /^(01\d{8})$/ },
  SN: { indicatif: "221", forme: "7X XXX XX XX", mobile: /^(7\d{8})$/ },
  TG: { indicatif: "228", forme: "9X XX XX XX", mobile: /^([79]\d{7})$/ },
  BF: { indicatif: "226", forme: "7X XX XX XX", mobile: /^([0567]\d{7})$/ },
  ML: { indicatif: "223", forme: "7X XX XX XX", mobile: /^([5-9]\d{7})$/ },
  NE: { indicatif: "227", forme: "9X XX XX XX", mobile: /^([789]\d{7})$/ },
  GW: { indicatif: "245", forme: "9XX XXX XXX", mobile: /^(9\d{8})$/ },
  AO: { indicatif: "244", forme: "9XX XXX XXX", mobile: /^(9\d{8})$/ },
  MZ: { indicatif: "258", forme: "84 XXX XXXX", mobile: /^(8[2-7]\d{7})$/ },
};

const reglePays = (pays: string): RegleTelephone => REGLES_TELEPHONE[pays] ?? CAMEROUN;

/**
 * Digits of the international number, without a sign; null when the text is none. A mobile number typed without its
 * country code is one of the country `pays`.
 */
export function numeroInternational(texte: string, pays: string): string | null {
  const numero = texte
    .replace(/[^\d+]/g, "")
    .replace(/^\+/, "")
    .replace(/^00/, "");
  const { indicatif, mobile } = reglePays(pays);
  const national = mobile.exec(numero)?.[1];
  const international = national ? indicatif + national : numero;
  return /^\d{11,15}$/.test(international) ? international : null;
}

/** A spreadsheet takes a phone for a number, and drops the 0 that those of some countries begin with. */
export function retablirZero(telephone: string, pays: string): string {
  const { mobile } = reglePays(pays);
  return !mobile.test(telephone) && mobile.test(`0${telephone}`) ? `0${telephone}` : telephone;
}

/** Placeholder of a phone field. */
export const exempleTelephone = (pays: string): string => reglePays(pays).forme;

const longueurNationale = ({ forme }: RegleTelephone): number => forme.replaceAll(" ", "").length;

/** International digits of a stored phone; a number of national length, a landline too, takes the country's code. */
export function chiffresInternationaux(telephone: string, pays: string): string {
  const chiffres = telephone.replace(/\D/g, "");
  const regle = reglePays(pays);
  return (
    numeroInternational(telephone, pays) ??
    (chiffres.length === longueurNationale(regle) ? regle.indicatif + chiffres : chiffres)
  );
}

/**
 * A phone as every screen and paper shows it, however it was typed: as people of the establishment's country write it,
 * with the code of the country for one of another.
 */
export function ecrireTelephone(telephone: string, pays: string): string {
  const locale = reglePays(pays);
  const numero = chiffresInternationaux(telephone, pays);
  const regle = Object.values(REGLES_TELEPHONE).find(
    (r) => numero.startsWith(r.indicatif) && numero.length === r.indicatif.length + longueurNationale(r),
  );
  if (!regle) return numeroInternational(telephone, pays) ? `+${numero}` : telephone;
  let rang = regle.indicatif.length;
  const national = regle.forme.replace(/\S/g, () => numero.charAt(rang++));
  return regle === locale ? national : `+${regle.indicatif} ${national}`;
}
