/*
 * Gathers what is known about one supplier in a wide panel: contact details, figures, and tabs for
 * orders, deliveries, invoices, returns and articles. A single suivi, looked up by id from the
 * shared lists, feeds every section, so they agree with one another. Actions and Activite write
 * nothing themselves: they call ouvrir to move to another window. Two separate rules shape the
 * panel, the rights of the role and the active state of the supplier.
 */
import { FilePlus, HandCoins, Pencil, ReceiptText, Undo2 } from "lucide-react";
import { type ReactNode, useState } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { texteDelaiLivraison } from "@/domain/purchasing/ficheFournisseur";
import { type SuiviFournisseur, suiviFournisseurs } from "@/domain/purchasing/suiviFournisseurs";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { LiensContact } from "@/ui/blocks/Coordonnees";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Onglets } from "@/ui/blocks/Onglets";
import { MouvementsCompte } from "../accounts/MouvementsCompte";
import type { SuiteFenetre } from "../fenetres";
import { TableauBons } from "../orders/TableauBons";
import { TableauReceptions } from "../receptions/TableauReceptions";
import { TableauRetours } from "../returns/TableauRetours";
import { ArticlesFournis, ChiffresFournisseur, CoordonneesFournisseur } from "./SectionsFournisseur";

/** Everything that the establishment knows about one supplier. */
export function FenetreFournisseur({
  fournisseurId,
  onFermer,
  ouvrir,
}: SuiteFenetre & { fournisseurId: string }) {
  const role = useRole();
  const couts = voitCouts(role);
  // Passing the function itself makes React call it once, when the panel opens. The moment then
  // stays fixed across renders, so the day used for the follow-up and the moment given to the
  // figures remain in step.
  const [maintenant] = useState(maintenantServeur);
  // The follow-up of all suppliers is derived first, and the wanted one is then picked by id.
  const suivi = suiviFournisseurs(useListes(), jourLocal(maintenant)).get(fournisseurId);
  // An unknown id renders nothing. The hooks are all above this line, so their order holds even if
  // the supplier disappears while the panel is open.
  if (!suivi) return null;
  const { fournisseur } = suivi;
  const { nom, delaiPaiement, actif } = fournisseur;
  // The footer needs the right "stock.commande", and also couts or an active supplier. Without
  // either of the last two, Actions would have no button to show, and the footer would be there
  // for nothing. In the description, a payment delay of 0 reads like a missing one: payment in
  // cash.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={nom}
      description={joindre(
        !actif && traduire("Inactif"),
        texteDelaiLivraison(fournisseur),
        delaiPaiement
          ? traduirePluriel(delaiPaiement, "paiement à {n} jour", "paiement à {n} jours")
          : traduire("paiement comptant"),
      )}
      vignette={<AvatarTeinte nom={nom} />}
      onFermer={onFermer}
      pied={
        aDroit(role, "stock.commande") &&
        (couts || actif) && <Actions suivi={suivi} couts={couts} ouvrir={ouvrir} />
      }
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap gap-2 empty:hidden">
          <LiensContact {...fournisseur} />
          {aDroit(role, "admin") && (
            <Bouton
              icone={Pencil}
              taille="sm"
              className="h-10"
              onClick={() => ouvrir({ genre: "ficheFournisseur", fournisseurId })}
            >
              {traduire("Modifier la fiche")}
            </Bouton>
          )}
        </div>
        <ChiffresFournisseur suivi={suivi} maintenant={maintenant} couts={couts} />
        <CoordonneesFournisseur fournisseur={fournisseur} />
        <Activite suivi={suivi} couts={couts} ouvrir={ouvrir} />
      </div>
    </Fenetre>
  );
}

/**
 * Shared by the footer and the tabs, which both need the follow-up, the right to see costs and a
 * way to open other windows.
 */
interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  suivi: SuiviFournisseur;
  couts: boolean;
}

/**
 * Two independent groups of buttons. Returns, invoices and payments need the right to see costs
 * but not an active supplier, so the account of an inactive one can still be settled. A new order
 * needs an active supplier but no right to costs.
 */
function Actions({ suivi: { fournisseur, compte }, couts, ouvrir }: Proprietes) {
  const { _id: fournisseurId, nom, actif } = fournisseur;
  // A supplier may have no account yet, which counts as nothing owed. The payment button appears
  // only above 0, so neither a settled account nor a negative balance offers it.
  const du = compte?.du ?? 0;
  // One list feeds two layouts: a menu on narrow screens and separate buttons on wider ones, with
  // CSS classes hiding one or the other. An action added here appears in both. The label also
  // serves as the React key, so labels must differ from one another.
  const compteActions: ActionMenu[] = [
    {
      libelle: traduire("Retour¦fournisseur"),
      icone: Undo2,
      // The return form takes the supplier by name, as do the invoice and the payment, while the
      // order form takes the id. Mixing them up would still compile, since both are strings.
      agir: () => ouvrir({ genre: "retour", fournisseur: nom }),
    },
    {
      libelle: traduire("Facture"),
      icone: ReceiptText,
      agir: () => ouvrir({ genre: "facture", fournisseur: nom }),
    },
  ];
  return (
    <>
      {couts && (
        <>
          <MenuActions actions={compteActions} className="flex-none! sm:hidden" />
          {compteActions.map(({ libelle, agir }) => (
            <Bouton key={libelle} onClick={agir} className="max-sm:hidden">
              {libelle}
            </Bouton>
          ))}
          {du > 0 && (
            <Bouton icone={HandCoins} onClick={() => ouvrir({ genre: "reglement", fournisseur: nom })}>
              {traduire("Régler {montant}", { montant: formaterMontant(du) })}
            </Bouton>
          )}
        </>
      )}
      {actif && (
        <Bouton
          icone={FilePlus}
          variante="principal"
          onClick={() => ouvrir({ genre: "saisieBon", fournisseurId })}
        >
          {traduire("Nouveau bon de commande")}
        </Bouton>
      )}
    </>
  );
}

/**
 * The names of the tabs, used for the state, the options and the contents. As contenus is a Record
 * over this type, a name added here without its content is a type error.
 */
type OngletActivite = "bons" | "receptions" | "factures" | "retours" | "articles";

/**
 * Shows one tab at a time. The tables shared with the general screens are told duFournisseur,
 * since all their rows belong to the supplier already named in the title.
 */
function Activite({ suivi, couts, ouvrir }: Proprietes) {
  const { fournisseur, bons, receptions, compte, retours, articles } = suivi;
  // Starts on the orders, a tab that everyone has, whereas the invoices depend on a right.
  const [onglet, setOnglet] = useState<OngletActivite>("bons");
  // Without an account, the tab works on an empty list instead of failing.
  const factures = compte?.factures ?? [];
  // Each content is a function, and only the one of the chosen tab is called, so the other tables
  // are neither created nor mounted. A table left by changing tabs is unmounted and loses any
  // state of its own.
  const contenus: Record<OngletActivite, () => ReactNode> = {
    bons: () => (
      <TableauBons
        bons={bons}
        duFournisseur
        onOuvrir={(bonId) => ouvrir({ genre: "bon", bonId })}
        vide={<TexteVide>{traduire("Aucun bon pour ce fournisseur.")}</TexteVide>}
      />
    ),
    receptions: () => (
      <TableauReceptions
        receptions={receptions}
        duFournisseur
        ouvrir={ouvrir}
        vide={<TexteVide>{traduire("Aucune livraison reçue.")}</TexteVide>}
      />
    ),
    // Present in the record for every role, as the type requires, but its tab is offered only with
    // couts.
    factures: () => <MouvementsCompte fournisseur={fournisseur.nom} factures={factures} />,
    retours: () => (
      <TableauRetours
        retours={retours}
        duFournisseur
        ouvrir={ouvrir}
        vide={<TexteVide>{traduire("Aucun retour.")}</TexteVide>}
      />
    ),
    articles: () => <ArticlesFournis articles={articles} couts={couts} />,
  };
  // A count of 0 is turned into undefined, so an empty tab is given no count rather than a zero.
  // The "as const" on the invoice id keeps it a tab name inside the conditional spread, where it
  // would otherwise widen to a plain string.
  return (
    <div>
      <Onglets<OngletActivite>
        libelle={traduire("Activité du fournisseur")}
        className="mb-3"
        valeur={onglet}
        onChange={setOnglet}
        options={[
          { id: "bons", libelle: traduire("Bons de commande"), compte: bons.length || undefined },
          { id: "receptions", libelle: traduire("Réceptions"), compte: receptions.length || undefined },
          ...(couts
            ? [
                {
                  id: "factures" as const,
                  libelle: traduire("Factures"),
                  compte: factures.length || undefined,
                },
              ]
            : []),
          { id: "retours", libelle: traduire("Retours"), compte: retours.length || undefined },
          { id: "articles", libelle: traduire("Articles"), compte: articles.length || undefined },
        ]}
      />
      <CadreCarte className="overflow-clip">{contenus[onglet]()}</CadreCarte>
    </div>
  );
}
