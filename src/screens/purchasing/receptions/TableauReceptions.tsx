/*
 * Lists deliveries in a table whose columns depend on the role and on whether all rows share one
 * supplier. The columns are rebuilt only when the role, that flag or ouvrir changes, while the
 * rows pass straight through. Opening a row leads to the delivery, and the button in the invoice
 * column leads to the invoice form; both go through the parent's ouvrir.
 */
import { type ReactNode, useMemo } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { type ReceptionRapprochee, referenceLivraison } from "@/domain/purchasing/receptions";
import { Bouton } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { type Colonne, sansTri } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { colonneFournisseur } from "../colonneFournisseur";
import { factureDeReception, type SuiteFenetre } from "../fenetres";
import { BadgesReception } from "./BadgesReception";

/**
 * Needs both rights: a role that sees costs but may not order still gets the invoice column,
 * without its button.
 */
export const saisitFactures = (role: string | undefined): boolean =>
  voitCouts(role) && aDroit(role, "stock.commande");

const VALEUR: Colonne<ReceptionRapprochee> = {
  cle: "valeur",
  titre: traduire("Valeur"),
  // Turns 0 into null, so a delivery without a value is not given as an amount of 0.
  montant: ({ valeur }) => valeur || null,
  largeur: 8,
  carte: "valeur",
};

/**
 * The cell tries three cases in turn: an invoice shows its number, or a general label when it has
 * none; a delivery still to bill shows the button if saisir was given; otherwise the cell stays
 * empty.
 */
const colonneFacture = (saisir?: (reception: ReceptionRapprochee) => void): Colonne<ReceptionRapprochee> => ({
  cle: "facture",
  titre: traduire("Facture"),
  cellule: (reception) => {
    const { facture, aFacturer } = reception;
    if (facture) return <Pastille ton="succes">{facture.numero || traduire("Saisie")}</Pastille>;
    return (
      aFacturer &&
      saisir && (
        <Bouton taille="sm" className="h-10" onClick={() => saisir(reception)}>
          {traduire("Saisir")}
        </Bouton>
      )
    );
  },
  largeur: 9,
});

const cle = ({ mouvement }: ReceptionRapprochee) => mouvement._id;

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  receptions: readonly ReceptionRapprochee[];
  /** They are all of one supplier, whose name is known. */
  duFournisseur?: boolean;
  vide: ReactNode;
}

export function TableauReceptions({ receptions, duFournisseur = false, ouvrir, vide }: Proprietes) {
  const role = useRole();
  const colonnes = useMemo(() => {
    const couts = voitCouts(role);
    const saisir = saisitFactures(role)
      ? (reception: ReceptionRapprochee) => ouvrir(factureDeReception(reception))
      : undefined;
    // With a single supplier, the supplier column is dropped and the delivery column becomes the
    // title of the card in its place.
    const toutes: readonly Colonne<ReceptionRapprochee>[] = [
      {
        cle: "reception",
        titre: traduire("Réception"),
        cellule: (reception) => {
          const { creeLe } = reception.mouvement;
          return (
            <span className="chiffres block py-1">
              {joindre(dateCourte(jourLocal(creeLe)), formaterHeure(creeLe))}
              <span className="block text-xs font-normal wrap-anywhere text-encre-3">
                {joindre(referenceLivraison(reception), compterArticles(reception.articles))}
              </span>
            </span>
          );
        },
        // Sorts on the full timestamp, since the cell's text joins a short date and a time and is
        // made for reading, not for ordering.
        tri: ({ mouvement }) => mouvement.creeLe,
        largeur: 11,
        carte: duFournisseur ? "titre" : "sousTitre",
      },
      ...(duFournisseur ? [] : [colonneFournisseur]),
      {
        cle: "bon",
        titre: traduire("Bon de commande"),
        cellule: ({ bon }) => bon && <span className="chiffres">{bon.bon.numero}</span>,
        largeur: 10,
        carte: "absente",
      },
      ...(couts ? [VALEUR] : []),
      {
        cle: "ecarts",
        titre: traduire("Écarts"),
        cellule: (reception) => <BadgesReception reception={reception} />,
        largeur: 17,
        carte: "sousTitre",
      },
      ...(couts ? [colonneFacture(saisir)] : []),
    ];
    // sansTri is applied last so that it covers the optional columns as well.
    return duFournisseur ? sansTri(toutes) : toutes;
  }, [role, duFournisseur, ouvrir]);
  return (
    <Tableau
      libelle={traduire("Réceptions")}
      colonnes={colonnes}
      lignes={receptions}
      cle={cle}
      onOuvrir={({ mouvement }) => ouvrir({ genre: "livraison", receptionId: mouvement._id })}
      vide={vide}
    />
  );
}
