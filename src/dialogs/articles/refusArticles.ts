/*
 * Shows refusals of a sale as error notifications; an unknown barcode is put in the form of a
 * refusal to take the same path.
 */
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import type { RefusVente } from "@/domain/orders/vendreArticle";

/** Tells why an article isn't added. */
export const refuser = ({ titre, detail }: RefusVente): void => notifier(titre, { ton: "erreur", detail });

/**
 * The section to open is named with the word for the store's own sector, read at each call.
 */
export const refuserCode = (code: string): void =>
  refuser({
    titre: traduire("Code-barres inconnu"),
    detail: traduire("{code} : associez-le à un article dans Gestion › {rubrique}.", {
      code,
      rubrique: vocabulaireSecteur(reglagesEtablissement().secteur).carte,
    }),
  });
