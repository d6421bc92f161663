/*
 * Lists the suppliers in a table with search and filter tabs, below a band of figures. The
 * follow-up of all suppliers is narrowed first by the filter in force and then by the search text,
 * while the counts on the tabs come from the full list and so do not move during typing. Which
 * tabs and columns exist depends on the user's role and on the data. Opening a row, importing and
 * adding all go through ouvrir.
 */
import { Plus, SearchX, Truck, Upload } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { fournisseurCorrespond } from "@/domain/purchasing/ficheFournisseur";
import { type SuiviFournisseur, suiviFournisseurs } from "@/domain/purchasing/suiviFournisseurs";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { ChiffresFournisseurs } from "./ChiffresFournisseurs";
import { colonnesFournisseurs } from "./colonnesFournisseurs";

/**
 * A new filter needs a predicate in FILTRES, which the Record type enforces, and an entry in the
 * options, which nothing enforces.
 */
type Filtre = "tous" | "enCours" | "aPayer" | "inactifs";

/**
 * The same predicates serve the tab counts and the rows, so a count agrees with what its tab lists
 * before any search.
 */
const FILTRES: Readonly<Record<Filtre, (suivi: SuiviFournisseur) => boolean>> = {
  tous: () => true,
  enCours: ({ enCours }) => enCours.length > 0,
  // Only a positive balance is to be paid: 5000 passes, while 0, an advance of -2000 and a
  // supplier without an account do not.
  aPayer: ({ compte }) => !!compte && compte.du > 0,
  inactifs: ({ fournisseur }) => !fournisseur.actif,
};

/**
 * Defined outside the component so that the table receives the same function on every render.
 */
const cle = ({ fournisseur }: SuiviFournisseur) => fournisseur._id;

export function OngletFournisseurs({ aujourdhui, ouvrir }: ProprietesOnglet) {
  const role = useRole();
  // Managing suppliers and seeing costs are separate rights: the first governs the import and add
  // actions, the second the unpaid tab and the balance column.
  const gere = aDroit(role, "admin");
  const couts = voitCouts(role);
  const suivis = suiviFournisseurs(useListes(), aujourdhui);
  // Holds the filter the user asked for, while filtre below is the one in force. It is not reset
  // when its tab disappears, so the choice applies again if the tab comes back.
  const [choisi, setFiltre] = useState<Filtre>("tous");
  const [saisie, setSaisie] = useState("");
  // The search box stays bound to saisie and responds at once; the rows follow this deferred copy,
  // which may lag slightly behind on a long list.
  const recherche = useDeferredValue(saisie);

  // Spread into an array because the values are walked several times below, and an iterator can be
  // consumed only once.
  const tous = useMemo(() => [...suivis.values()], [suivis]);
  const comptes = (filtre: Filtre) => tous.filter(FILTRES[filtre]).length;
  const options: { id: Filtre; libelle: string; compte: number }[] = [
    { id: "tous", libelle: traduire("Tous"), compte: tous.length },
    { id: "enCours", libelle: traduire("Commandes en cours"), compte: comptes("enCours") },
  ];
  // Pushed before the inactive tab, since the order of the pushes is the order of the tabs.
  if (couts) options.push({ id: "aPayer", libelle: traduire("À payer"), compte: comptes("aPayer") });
  const inactifs = comptes("inactifs");
  // With no inactive supplier the tab is left out rather than shown with a zero.
  if (inactifs > 0) options.push({ id: "inactifs", libelle: traduire("Inactifs"), compte: inactifs });
  // The last inactive supplier takes their filter along.
  const filtre = options.some(({ id }) => id === choisi) ? choisi : "tous";
  // The search runs only on the rows that the filter keeps, and the result is reused until the
  // list, the filter or the deferred text changes.
  const montres = useMemo(
    () => tous.filter(FILTRES[filtre]).filter((suivi) => fournisseurCorrespond(suivi.fournisseur, recherche)),
    [tous, filtre, recherche],
  );
  // One clock reading per mount, shared by the figures and the table. It also keeps the memoised
  // columns from being rebuilt on each render.
  const [maintenant] = useState(maintenantServeur);
  // Tested on all suppliers and not on the visible rows, so the contact column does not come and
  // go while the user searches.
  const joignables = tous.some(({ fournisseur: { telephone, email } }) => telephone || email);
  const colonnes = useMemo(
    () => colonnesFournisseurs({ maintenant, couts, joignables }),
    [maintenant, couts, joignables],
  );
  // One list feeds both the toolbar menu and the buttons of the empty table, which keeps the two
  // in step.
  const ajouts: ActionMenu[] = [
    { libelle: traduire("Importer"), icone: Upload, agir: () => ouvrir({ genre: "importerFournisseurs" }) },
    {
      libelle: traduire("Nouveau fournisseur"),
      icone: Plus,
      // Without a fournisseurId the form opens for a new supplier.
      agir: () => ouvrir({ genre: "ficheFournisseur" }),
    },
  ];
  const boutons = ajouts.map(({ libelle, icone, agir }) => (
    <Bouton key={libelle} icone={icone} onClick={agir}>
      {libelle}
    </Bouton>
  ));

  // The full list, not the visible rows, picks the empty message: if suppliers exist, the search
  // or filter is the cause; if none do, the user is invited to add some. The toolbar menu is
  // hidden in that second case because the buttons stand in the message itself, and both require
  // the admin right.
  return (
    <>
      <ChiffresFournisseurs aujourdhui={aujourdhui} maintenant={maintenant} couts={couts} />
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Fournisseurs")}
          outils={{
            recherche: {
              valeur: saisie,
              onChange: setSaisie,
              placeholder: traduire("Nom, contact, téléphone…"),
            },
            filtre: filtre !== "tous",
            filtres: (
              <Onglets
                libelle={traduire("Fournisseurs affichés")}
                valeur={filtre}
                onChange={setFiltre}
                options={options}
              />
            ),
            actions: gere && tous.length > 0 && (
              <MenuActions libelle={traduire("Ajouter des fournisseurs")} icone={Plus} actions={ajouts} />
            ),
          }}
          colonnes={colonnes}
          lignes={montres}
          cle={cle}
          onOuvrir={({ fournisseur }) => ouvrir({ genre: "fournisseur", fournisseurId: fournisseur._id })}
          vide={
            tous.length > 0 ? (
              <EtatVide
                icone={SearchX}
                titre={traduire("Aucun fournisseur ne correspond")}
                description={traduire("Changez la recherche ou le filtre.")}
              />
            ) : (
              <EtatVide
                icone={Truck}
                titre={traduire("Aucun fournisseur")}
                description={traduire(
                  "Ajoutez vos fournisseurs : les suggestions de commande se regroupent par fournisseur, et les bons partent à leur numéro WhatsApp.",
                )}
                action={gere && <span className="flex flex-wrap justify-center gap-2.5">{boutons}</span>}
              />
            )
          }
        />
      </CadreCarte>
    </>
  );
}
