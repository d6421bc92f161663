/*
 * Shows notices above the stock: one for each transfer that is expected, then a single one for all
 * articles that ran out. Transfers are read straight from the local data store, while the articles
 * come from the parent. The notices themselves are shown whatever the role; the role decides only
 * which buttons go with them. Receiving opens a window through the parent, and ordering leads to
 * another page.
 */
import { memo } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { transfertsAttendus } from "@/domain/stock/transferts";
import type { LigneValeur } from "@/domain/stock/valorisation";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { VERS_COMMANDES } from "./actions";
import type { SuiteFenetre } from "./fenetres";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  role: string | undefined;
  /**
   * May also hold articles that are merely low; those that ran out are picked from it below.
   */
  aCommander: readonly LigneValeur[];
  onVoir: () => void;
}

/**
 * Most names spelled out in the notice. The count beside them still covers every article that ran
 * out.
 */
const NOMS_CITES = 3;

/** What waits for somebody: goods on their way from another establishment, and articles that ran out. */
export const AvisStock = memo(function AvisStock({ role, aCommander, onVoir, ouvrir }: Proprietes) {
  // Subscribed to the store, so a transfer that arrives or is received shows here without a new
  // property from the parent, which memo would otherwise wait for.
  const transferts = useStore(donneesLocales, transfertsAttendus);
  const epuises = aCommander.filter(({ etat }) => etat.statut === "epuise");
  // Keeps the order of the list received. With five articles out, the text says 5, names the first
  // three and ends with "…"; with exactly three there is no ellipsis.
  const noms = epuises.slice(0, NOMS_CITES).map(({ article }) => article.nom);
  // Without this right the person still reads that goods are on their way, but gets no button to
  // receive them. Ordering is checked apart, under its own right.
  const recoit = aDroit(role, "stock.mouvement");
  return (
    <>
      {transferts.map((transfert) => (
        <Encart key={transfert._id} ton="alerte">
          <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
            <span className="flex-1">
              {traduirePluriel(
                transfert.lignes.length,
                "Transfert {numero} de {nom} à réceptionner : {n} article.",
                "Transfert {numero} de {nom} à réceptionner : {n} articles.",
                { numero: transfert.numero, nom: transfert.depuis.nom },
              )}
            </span>
            {recoit && (
              <Bouton taille="sm" onClick={() => ouvrir({ genre: "receptionTransfert", transfert })}>
                {traduire("Réceptionner")}
              </Bouton>
            )}
          </div>
        </Encart>
      ))}
      {epuises.length > 0 && (
        // Where there is little height the list itself is worth the room, and the figures tell the same.
        <Encart ton="danger" className="serre:hidden">
          <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
            <span className="flex-[1_1_16rem]">
              {traduirePluriel(
                epuises.length,
                "{n} article épuisé : {noms}.",
                "{n} articles épuisés : {noms}.",
                { noms: noms.join(", ") + (epuises.length > NOMS_CITES ? "…" : "") },
              )}
            </span>
            <span className="flex flex-wrap gap-2">
              <Bouton taille="sm" onClick={onVoir}>
                {traduire("Voir")}
              </Bouton>
              {aDroit(role, "stock.commande") && (
                <LienBouton taille="sm" to={VERS_COMMANDES}>
                  {traduire("Préparer la commande")}
                </LienBouton>
              )}
            </span>
          </div>
        </Encart>
      )}
    </>
  );
});
