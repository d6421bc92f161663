/*
 * Runs the quotes screen: figures, tabs, a searchable table and the windows opened from them. The
 * quotes are derived from the shared lists, the day and the time zone, then split into groups; the
 * chosen tab or the search text picks which rows are shown. Figures and tabs share one function
 * for changing group, which also ends a search. A window is described by a value with a genre, set
 * from the menu, the empty table or a row, and handed to FenetreOuverte.
 */
import { FilePlus, FileText, Palette } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  chiffresDevis,
  type Devis,
  devisCorrespond,
  type GroupeDevis,
  groupesDevis,
  listeDevis,
} from "@/domain/documents/devis";
import { ventesALivrer } from "@/domain/documents/livraisons";
import { type ActionMenu, ActionsPage } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { LigneOnglets } from "@/ui/blocks/LigneOnglets";
import { Onglets } from "@/ui/blocks/Onglets";
import { Tableau } from "@/ui/table/Tableau";
import { ChiffresDevis } from "./ChiffresDevis";
import { colonnesDevis } from "./colonnesDevis";
import { FENETRES, type FenetreDocuments, FICHES } from "./fenetres";
import { VentesALivrer } from "./VentesALivrer";

/**
 * Deliveries are a tab but not a group of quotes: they have no entry in groupes, hence the
 * separate case where the rows are chosen.
 */
type OngletDevis = GroupeDevis | "livrer";

const ONGLETS: readonly { id: GroupeDevis; libelle: string }[] = [
  { id: "cours", libelle: traduire("En cours") },
  { id: "acceptes", libelle: traduire("Acceptés") },
  { id: "vendus", libelle: traduire("Vendus") },
  { id: "perdus", libelle: traduire("Perdus") },
  { id: "tous", libelle: traduire("Tous") },
];

/**
 * Defined outside the component so that the table gets the same function on each render.
 */
const cle = ({ _id }: Devis) => _id;

export function EcranDevis() {
  const role = useRole();
  const { fiscalite, fuseau } = useReglagesCourants();
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const donnees = useListes();
  const devis = listeDevis(donnees, aujourdhui, fuseau);
  // Governs both ways to create a quote here, the menu entry and the button in the empty table.
  const prend = aDroit(role, "commande.prendre");
  const [fenetre, ouvrir] = useState<FenetreDocuments>();
  const [onglet, setOnglet] = useState<OngletDevis>("cours");
  const [saisie, setSaisie] = useState("");
  // The field shows saisie at once, while filtering follows this deferred copy, so that typing
  // stays responsive with many quotes. The tab highlight looks at saisie, so it may go out just
  // before the rows change.
  const recherche = useDeferredValue(saisie);
  const cherche = !!recherche.trim();

  const groupes = groupesDevis(devis);
  const colonnes = useMemo(() => colonnesDevis(aujourdhui), [aujourdhui]);
  // A search wins over the tab and filters all the quotes: with "perdus" chosen, typing a client's
  // name can also find accepted ones. For "livrer" the quotes table isn't drawn, so it gets no
  // rows.
  const lignes = useMemo(() => {
    if (cherche) return devis.filter((un) => devisCorrespond(un, recherche));
    return onglet === "livrer" ? [] : groupes[onglet];
  }, [cherche, devis, recherche, groupes, onglet]);
  // Taken from all the quotes, so the amount in the help text doesn't move with the tab or the
  // search; at 0 it is left out.
  const { cours } = chiffresDevis(devis, aujourdhui, fuseau);
  /** A search looks through all quotes: a tab ends it. */
  const choisir = (groupe: OngletDevis) => {
    // The chosen tab is remembered during a search, though none is highlighted. Clearing the field
    // by hand therefore returns to it, while choosing a tab or a figure empties the field and
    // shows that group instead.
    setSaisie("");
    setOnglet(groupe);
  };
  const actions: ActionMenu[] = [];
  if (aDroit(role, "admin"))
    actions.push({
      libelle: traduire("Personnaliser"),
      icone: Palette,
      agir: () => ouvrir({ genre: "presentation" }),
    });
  const creer = () => ouvrir({ genre: "saisie" });
  if (prend) actions.push({ libelle: traduire("Nouveau devis"), icone: FilePlus, agir: creer });

  return (
    <CadreEcran
      titre={traduire("Devis¦liste")}
      aide={joindre(
        traduirePluriel(groupes.cours.length, "{n} devis en cours", "{n} devis en cours"),
        cours > 0 && traduire("{montant} à transformer", { montant: formaterMontant(cours) }),
      )}
      actions={<ActionsPage actions={actions} />}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
      <LigneOnglets
        onglets={
          <Onglets
            libelle={traduire("Devis affichés")}
            valeur={saisie.trim() ? undefined : onglet}
            onChange={choisir}
            options={[
              ...ONGLETS.map(({ id, libelle }) => ({ id, libelle, compte: groupes[id].length })),
              {
                id: "livrer",
                libelle: traduire("À livrer"),
                compte: ventesALivrer(donnees).length,
              },
            ]}
          />
        }
      >
        <ChiffresDevis devis={devis} aujourdhui={aujourdhui} onGroupe={choisir} />
        {onglet === "livrer" ? (
          <VentesALivrer />
        ) : (
          <CadreCarte className="min-w-0 overflow-clip">
            <Tableau
              libelle={traduire("Devis¦liste")}
              outils={{
                recherche: {
                  valeur: saisie,
                  onChange: setSaisie,
                  placeholder: traduire("Numéro, client, entreprise, chantier"),
                },
              }}
              colonnes={colonnes}
              lignes={lignes}
              cle={cle}
              onOuvrir={({ _id }) => ouvrir({ genre: "devis", devisId: _id })}
              vide={
                <EtatVide
                  icone={FileText}
                  titre={cherche ? traduire("Aucun devis trouvé") : traduire("Aucun devis")}
                  description={
                    !cherche &&
                    traduire(
                      "« Nouveau devis » : le client, les articles au prix du client, la validité ; un document A4 à votre image, avec votre {identifiant} et votre RCCM.",
                      { identifiant: fiscalite.identifiant },
                    )
                  }
                  action={
                    prend &&
                    !cherche &&
                    onglet === "cours" && (
                      <Bouton icone={FilePlus} onClick={creer}>
                        {traduire("Nouveau devis")}
                      </Bouton>
                    )
                  }
                />
              }
            />
          </CadreCarte>
        )}
      </LigneOnglets>
    </CadreEcran>
  );
}
