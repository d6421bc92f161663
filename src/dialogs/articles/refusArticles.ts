import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { enRupture } from "@/domain/orders/etatsLignes";

/** Tells why an article isn't added, in the same words at the till and at the tables. */
export const refuser = (titre: string, detail: string): void => notifier(titre, { ton: "erreur", detail });

/** `limite` is the most that the stock allows in all. */
export const refuserStock = (nom: string, limite: number): void =>
  refuser(
    traduire("Stock insuffisant"),
    limite > 0
      ? traduire("Plus que {n} {nom} en stock.", { n: limite, nom })
      : traduire("{nom} est épuisé.", { nom }),
  );

export const refuserCode = (code: string): void =>
  refuser(
    traduire("Code-barres inconnu"),
    traduire("{code} : associez-le à un article dans Gestion › Menu et prix.", { code }),
  );

/** False, and says so, when the article was marked out of stock. */
export function vendableMaintenant({ _id, nom }: Produit): boolean {
  if (!enRupture(donneesLocales.getState(), _id)) return true;
  refuser(traduire("Article en rupture"), nom);
  return false;
}
