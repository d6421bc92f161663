/*
 * Shows one delivery in a side panel, with its lines set against the order it belongs to. The
 * panel receives only an id, finds the delivery in the register built from the store's lists, and
 * shares that one object with the badges, the table of lines and the totals. Seeing costs opens
 * the price columns and the totals; the right to enter invoices opens a footer button. Moving on
 * to the order or the invoice form goes through ouvrir.
 */
import { PackageOpen } from "lucide-react";
import { useMemo, useState } from "react";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Article } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure, jourCourant } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { formaterNombre, formaterPourcentage } from "@/core/settings/nombres";
import { citer, joindre } from "@/core/settings/textes";
import {
  type LigneRapprochee,
  type ReceptionRapprochee,
  referenceLivraison,
  registreReceptions,
} from "@/domain/purchasing/receptions";
import { quantiteOuNombre } from "@/domain/stock/unites";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { type Rangee, TableauLignes } from "@/ui/table/TableauLignes";
import { classes } from "@/ui/theme/classes";
import { factureDeReception, type SuiteFenetre } from "../fenetres";
import { BadgesReception } from "./BadgesReception";
import { saisitFactures } from "./TableauReceptions";

/** One delivery, line by line, beside its order. */
export function FenetreReception({ receptionId, onFermer, ouvrir }: SuiteFenetre & { receptionId: string }) {
  const role = useRole();
  const donnees = useListes();
  // Passing the function, not its result, makes React call it once at mount, so the day stays the
  // same for as long as the panel is open.
  const [aujourdhui] = useState(jourCourant);
  const reception = registreReceptions(donnees, aujourdhui).find(
    ({ mouvement }) => mouvement._id === receptionId,
  );
  // The id may match nothing in the register. The return comes after the hooks because React needs
  // the same hooks on every render.
  if (!reception) return null;
  const { mouvement, fournisseur, bon } = reception;
  // Both conditions are needed: the delivery must still call for an invoice, and the role must be
  // allowed to enter one.
  const aSaisir = reception.aFacturer && saisitFactures(role);
  const { creeLe, parId, note } = mouvement;
  const reference = referenceLivraison(reception);
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={PackageOpen}
      titre={traduire("Réception du {date}", {
        date: formaterDate(creeLe, { day: "numeric", month: "long" }),
      })}
      description={joindre(
        fournisseur,
        reference && traduire("Bon de livraison {reference}", { reference }),
        traduire("reçue à {heure} par {nom}", {
          heure: formaterHeure(creeLe),
          nom: nomUtilisateur(donnees, parId),
        }),
      )}
      onFermer={onFermer}
      pied={
        (bon || aSaisir) && (
          <>
            {bon && (
              <Bouton onClick={() => ouvrir({ genre: "bon", bonId: bon.bon._id })}>
                {traduire("Voir le bon {numero}", { numero: bon.bon.numero })}
              </Bouton>
            )}
            {aSaisir && (
              <Bouton variante="principal" onClick={() => ouvrir(factureDeReception(reception))}>
                {traduire("Saisir la facture")}
              </Bouton>
            )}
          </>
        )
      }
    >
      <div className="flex flex-col gap-5">
        <BadgesReception reception={reception} />
        <CadreCarte className="overflow-clip">
          <LignesRecues
            reception={reception}
            articles={indexerParId(donnees.articles)}
            couts={voitCouts(role)}
          />
        </CadreCarte>
        {voitCouts(role) && <Sommes {...reception} />}
        {note && <p className="text-petit text-encre-2 italic wrap-anywhere">{citer(note)}</p>}
      </div>
    </Fenetre>
  );
}

/**
 * A value of zero and an absent invoice each leave out their paragraph. When both are out the div
 * is empty, and empty:hidden removes it so that the parent's flex gap does not leave a blank band.
 */
const Sommes = ({ valeur, facture }: ReceptionRapprochee) => (
  <div className="flex flex-col gap-1 text-right text-petit text-encre-2 empty:hidden">
    {valeur > 0 && (
      <p>
        {traduire("Valeur reçue :")}{" "}
        <strong className="chiffres text-encre">{formaterMontant(valeur)}</strong>
      </p>
    )}
    {facture && (
      <p className="chiffres">
        {traduire("Facture {numero} : {montant}", {
          numero: facture.numero || traduire("sans numéro"),
          montant: montantDansPhrase(facture.montant),
        })}
      </p>
    )}
  </div>
);

interface ProprietesLignes {
  reception: ReceptionRapprochee;
  articles: ReadonlyMap<string, Article>;
  couts: boolean;
}

function LignesRecues({ reception, articles, couts }: ProprietesLignes) {
  const { lignes, bon } = reception;
  // The columns are kept until the map, the order or the cost right changes. A new map on each
  // render would rebuild them each time.
  const colonnes = useMemo(() => colonnesLignes(articles, !!bon, couts), [articles, bon, couts]);
  return <TableauLignes colonnes={colonnes} lignes={lignes} />;
}

/**
 * Builds the columns for the case at hand: with an order and costs there are five, article,
 * ordered, received, paid and expected; with neither, only article and received remain.
 */
const colonnesLignes = (
  articles: ReadonlyMap<string, Article>,
  duBon: boolean,
  couts: boolean,
): readonly Colonne<Rangee<LigneRapprochee>>[] => {
  const recu: Colonne<Rangee<LigneRapprochee>> = {
    cle: "recu",
    titre: traduire("Reçu"),
    cellule: ({ ligne }) => quantiteOuNombre(ligne.recu, articles.get(ligne.articleId)),
    droite: true,
    largeur: 8,
    carte: "valeur",
  };
  const commande: Colonne<Rangee<LigneRapprochee>> = {
    cle: "commande",
    titre: traduire("Commandé"),
    // Testing for undefined rather than truth keeps an ordered quantity of 0 visible; only a line
    // with no ordered quantity stays blank.
    cellule: ({ ligne }) => ligne.commande !== undefined && formaterNombre(ligne.commande),
    droite: true,
    largeur: 6,
  };
  const paye: Colonne<Rangee<LigneRapprochee>> = {
    cle: "paye",
    titre: traduire("Prix payé"),
    cellule: ({ ligne }) =>
      ligne.cout !== undefined && <PrixPaye cout={ligne.cout} ecart={ligne.ecartPrix} />,
    droite: true,
    largeur: 7,
  };
  const prevu: Colonne<Rangee<LigneRapprochee>> = {
    cle: "prevu",
    titre: traduire("Prix prévu"),
    // Here 0 counts as no expected price. The double negation turns it into false, which React
    // does not draw, whereas a bare 0 would appear as text.
    cellule: ({ ligne }) => !!ligne.coutPrevu && <Montant valeur={Math.round(ligne.coutPrevu)} />,
    droite: true,
    largeur: 7,
  };
  return [
    {
      cle: "article",
      titre: traduire("Article"),
      // A line whose article is no longer in the list keeps its row under a fallback name, so its
      // quantity is still shown.
      cellule: ({ ligne }) => (
        <span className="block py-1 wrap-anywhere">
          {articles.get(ligne.articleId)?.nom ?? traduire("Article supprimé")}
          {ligne.horsBon && (
            <span className="block text-xs font-normal text-info">{traduire("Hors du bon de commande")}</span>
          )}
        </span>
      ),
    },
    ...(duBon ? [commande] : []),
    recu,
    ...(couts ? [paye] : []),
    ...(couts && duBon ? [prevu] : []),
  ];
};

/**
 * ecart is a ratio, not an amount: 0.25 becomes 25 with a plus sign in the danger colour, and
 * -0.08 becomes 8 with a minus sign in the success colour. The sign is written by hand, which is
 * why the percentage is made absolute first.
 */
const PrixPaye = ({ cout, ecart }: { cout: number; ecart: number | undefined }) => (
  <span className={classes(ecart && "font-semibold", ecart && (ecart > 0 ? "text-danger" : "text-succes"))}>
    <Montant valeur={Math.round(cout)} />
    {ecart && (
      <span className="block text-xs">
        {ecart > 0 ? "+" : "−"}
        {formaterPourcentage(Math.abs(Math.round(ecart * 100)))}
      </span>
    )}
  </span>
);
