import { notifier } from "@/core/device/notifications";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { type DocumentBase, typeId } from "./documents/commun";
import { DEFINITIONS, type TypeDocument } from "./documents/definitions";

/**
 * Brings a document fresh from its database to the shape of its type, and gives the list that shows it. None shows one
 * of a type unknown here or under the id of another type, nor one that can't be read: a single stock movement or payment
 * gone wrong on one device, replicated to every till, would stop them all. The database keeps it as it came.
 */
export function lireDocument(document: DocumentBase): string | undefined {
  const { _id, type } = document;
  if (typeof type !== "string" || !Object.hasOwn(DEFINITIONS, type) || typeId(_id) !== type) return;
  const { forme, liste } = DEFINITIONS[type as TypeDocument];
  if (forme.lire(document)) return liste;
  signaler(document);
}

const CLE = "mavek_illisibles";
/** A device may send thousands of them. */
const AVIS_MAXIMUM = 3;
let avis = 0;

/** Each is told once on a device. */
function signaler({ _id, appareil }: DocumentBase): void {
  if (avis >= AVIS_MAXIMUM) return;
  const connus = (lireCle(CLE) ?? "").split(" ");
  if (connus.includes(_id)) return;
  avis++;
  ecrireCle(CLE, [...connus.slice(-99), _id].join(" "));
  notifier(traduire("Un document reçu est illisible"), {
    ton: "erreur",
    detail: traduire(
      "Il vient de « {appareil} » et n’est pas affiché. Mettez l’application à jour sur tous les appareils.",
      { appareil: typeof appareil === "string" ? appareil.slice(0, 40) : "?" },
    ),
  });
}
