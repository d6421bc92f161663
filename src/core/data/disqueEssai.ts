/**
 * For tests: the disk of a device whose power goes. It holds what was written strictly, with all that was written before;
 * of the rest, nothing is sure. Import `navigateurEssai` before this.
 */
interface Ecriture {
  appareil: string;
  defaire: (() => void)[];
}

let incertaines: Ecriture[] = [];

/** The databases of one device share their disk. */
const appareilDe = (base: string) => base.replace(/_(catalogue|operations)$/, "");

const ouvrir = IDBDatabase.prototype.transaction;
IDBDatabase.prototype.transaction = function (...options) {
  const transaction = ouvrir.apply(this, options);
  const appareil = appareilDe(this.name);
  // What the library notes as it opens a database, it notes again at the next start.
  const ouverture = transaction.objectStoreNames.contains("detect-blob-support");
  if (transaction.mode === "readwrite" && !ouverture)
    transaction.addEventListener("complete", () => {
      // How the database in memory undoes a transaction that is given up.
      const { _rollbackLog: defaire } = transaction as unknown as { _rollbackLog: (() => void)[] };
      if (transaction.durability === "strict")
        incertaines = incertaines.filter((ecriture) => ecriture.appareil !== appareil);
      else incertaines.push({ appareil, defaire: [...defaire] });
    });
  return transaction;
};

/** Takes back what the disk of a device had not for sure. `base`: the name of one of its databases. */
export function couperCourant(base: string): void {
  const perdues = incertaines.filter(({ appareil }) => appareil === appareilDe(`_pouch_${base}`));
  incertaines = incertaines.filter((ecriture) => !perdues.includes(ecriture));
  for (const { defaire } of perdues.reverse()) for (const revenir of defaire.reverse()) revenir();
}
