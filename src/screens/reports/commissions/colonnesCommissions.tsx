/*
 * Describes the columns of the commissions table: how each value is drawn, sorted and laid out.
 * Several cells pair a main value with a smaller detail through one helper. The last column, with
 * its button, exists only when the caller passes a way to hand out tips.
 */
import type { ReactNode } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import type { CommissionPersonne } from "@/domain/reports/commissions";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";

/**
 * A false or empty detail leaves the value alone. The detail goes on its own line, except inside a
 * dl, where it follows the value after a dot.
 */
const avecDetail = (valeur: ReactNode, detail: ReactNode) => (
  <>
    {valeur}
    {detail && (
      <span className="block text-xs font-normal text-encre-3 in-[dl]:inline in-[dl]:before:content-['_·_']">
        {detail}
      </span>
    )}
  </>
);

/**
 * One rate is enough to write both, the absent one as 0: 10 for prestations alone gives "10 % des
 * prestations · 0 % des produits". Two rates at zero read the same as no rates.
 */
const tauxEcrits = ({ taux }: CommissionPersonne) =>
  taux?.prestations || taux?.produits
    ? traduire("{p} % des prestations · {q} % des produits", {
        p: taux.prestations ?? 0,
        q: taux.produits ?? 0,
      })
    : traduire("Pas de commission");

interface Options {
  /** Tips to hand out, by person. */
  du: (personneId: string) => number;
  /** For those who may take money out of their till. */
  onRemettre: ((personne: Ressource) => void) | undefined;
}

/**
 * Depends on du and onRemettre, so the caller must build the columns again when either changes.
 */
export const colonnesCommissions = ({ du, onRemettre }: Options): readonly Colonne<CommissionPersonne>[] => [
  {
    cle: "personne",
    titre: traduire("Personne"),
    cellule: (ligne) =>
      avecDetail(<span className="font-medium">{ligne.personne.nom}</span>, tauxEcrits(ligne)),
    // The cell is an element that also holds the rates, so sorting needs the bare name.
    tri: ({ personne }) => personne.nom,
  },
  {
    cle: "prestations",
    titre: traduire("Prestations"),
    cellule: ({ prestations: { montant, nombre } }) =>
      avecDetail(<Montant valeur={montant} />, texteDecimal(nombre)),
    // The plain amount, given beside the cell because the cell also draws the number of services.
    montant: ({ prestations }) => prestations.montant,
    largeur: 8,
  },
  {
    cle: "produits",
    titre: traduire("Produits"),
    cellule: ({ produits: { montant, nombre } }) =>
      avecDetail(<Montant valeur={montant} />, texteDecimal(nombre)),
    montant: ({ produits }) => produits.montant,
    largeur: 8,
  },
  { cle: "commission", titre: traduire("Commission"), montant: ({ commission }) => commission, largeur: 8 },
  {
    cle: "pourboires",
    titre: traduire("Pourboires"),
    // The main figure is what was received; what was already handed out appears below it only when
    // above zero.
    cellule: ({ pourboires: { recus, remis } }) =>
      avecDetail(
        <Montant valeur={recus} />,
        remis > 0 && traduire("{montant} remis", { montant: montantDansPhrase(remis) }),
      ),
    montant: ({ pourboires }) => pourboires.recus,
    largeur: 8,
  },
  {
    cle: "aPayer",
    titre: traduire("À payer"),
    cellule: ({ aPayer }) => <Montant valeur={aPayer} className="font-semibold" />,
    montant: ({ aPayer }) => aPayer,
    largeur: 8,
    carte: "valeur",
  },
  ...(onRemettre
    ? [
        {
          cle: "actions",
          titre: traduire("Actions"),
          // With nothing due, or a negative balance, the cell stays empty. The amount on the
          // button is the one of this render; the window reads the balance again when it opens.
          cellule: ({ personne }: CommissionPersonne) =>
            du(personne._id) > 0 && (
              <Bouton onClick={() => onRemettre(personne)}>
                {traduire("Remettre {montant}", { montant: formaterMontant(du(personne._id)) })}
              </Bouton>
            ),
          largeur: 12,
          carte: "actions",
        } as const,
      ]
    : []),
];
