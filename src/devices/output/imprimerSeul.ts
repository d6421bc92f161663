interface Impression {
  imprimer: () => Promise<void>;
  /** Gives the device back to the system. */
  fermer: () => Promise<unknown>;
  /** Ends the wait for another window. */
  arret: AbortSignal;
}

interface Tenu {
  occupe: boolean;
  fermer: Impression["fermer"];
  /** Lets the next window have it. */
  rendre: () => void;
}

/** Devices that this window keeps open from one ticket to the next. */
const tenus = new Map<string, Tenu>();

async function ceder(cle: string): Promise<void> {
  const tenu = tenus.get(cle);
  if (!tenu || tenu.occupe) return;
  tenus.delete(cle);
  await tenu.fermer().catch(() => {});
  tenu.rendre();
}

let canal: BroadcastChannel | undefined;

function demander(cle: string): void {
  if (!canal) {
    canal = new BroadcastChannel("mavek_imprimantes");
    canal.onmessage = ({ data }) => void ceder(data);
  }
  canal.postMessage(cle);
  // A channel doesn't reach its own window, where two printer records may stand for one device.
  void ceder(cle);
}

const RAPPEL_MS = 500;

/** Gives what ends the hold. */
async function prendre(cle: string, arret: AbortSignal): Promise<() => void> {
  // Asked again until it comes: a window in the middle of a ticket doesn't answer.
  const rappel = setInterval(demander, RAPPEL_MS, cle);
  demander(cle);
  try {
    return await new Promise<() => void>((obtenir, echouer) => {
      const tenir = () => new Promise<void>(obtenir);
      navigator.locks.request(`mavek_imprimante|${cle}`, { signal: arret }, tenir).catch(echouer);
    });
  } finally {
    clearInterval(rappel);
  }
}

/**
 * A browser gives a printer to one window at a time. The window that printed keeps it, so that its next ticket starts at
 * once, until another window of the application has something to print.
 */
export async function imprimerSeul(cle: string, { imprimer, fermer, arret }: Impression): Promise<void> {
  if (!navigator.locks) return imprimer();
  const tenu = tenus.get(cle);
  const rendre = tenu && !tenu.occupe ? tenu.rendre : await prendre(cle, arret);
  tenus.set(cle, { occupe: true, fermer, rendre });
  try {
    await imprimer();
  } finally {
    tenus.set(cle, { occupe: false, fermer, rendre });
  }
}
