import { donneesLocales } from "@/core/data/donneesLocales";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { produitsActifs } from "@/domain/catalogue/rayons";
import { articleDuCode } from "@/domain/offers/prix";
import { etatNumerosSerie, normaliserSerie } from "@/domain/stock/series";
import { refuserCode } from "./refusArticles";

interface ArticleLu {
  articleId: string;
  /** In one pack, when that is what the code names. */
  quantite: number;
  /** Of the device that was read. */
  numero?: string;
}

/** The stock article that a code names, as its product's or, with `appareils`, as that of a device in stock. */
export function articleStockLu(code: string, appareils: boolean): ArticleLu | undefined {
  const donnees = donneesLocales.getState();
  const numero = normaliserSerie(code);
  const connu = appareils ? etatNumerosSerie(donnees).get(numero) : undefined;
  const lu =
    connu?.statut === "stock"
      ? { articleId: connu.articleId, quantite: 1, numero }
      : articleDuCode(produitsActifs(donnees.produits), code);
  bipLecteur(lu ? "ok" : "erreur");
  if (!lu) refuserCode(code);
  return lu;
}
