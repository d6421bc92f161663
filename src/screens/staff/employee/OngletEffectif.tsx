/*
 * Lists the staff in a table with three filters, a search field and a CSV export. The people from
 * `usePersonnel` are first split into groups, then the chosen group is narrowed by the search, and
 * that result feeds both the table and the export. The counts on the tabs come from the groups
 * before the search, so typing does not change them. Opening a row or adding an employee is left
 * to `ouvrir`.
 */
import { Download, UserPlus, UsersRound } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { sansAccents } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { soldeConges } from "@/domain/staff/conges";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { PERIODES_SALAIRE, TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { type Personnel, usePersonnel } from "../usePersonnel";
import { accesEmploye } from "./acces";
import { colonnesEffectif } from "./colonnesEffectif";

/**
 * `actifs` and `sortis` share out everybody between them, while `sansAcces` is a part of `actifs`.
 * Of ten people with two gone and three of the others without access, the tabs count 8, 3 and 2.
 */
type Filtre = "actifs" | "sansAcces" | "sortis";

/**
 * Texts for a group that is empty by itself. When a search has been typed, another message is
 * shown instead.
 */
const VIDES: Readonly<Record<Filtre, { titre: string; description?: string }>> = {
  actifs: { titre: traduire("Aucun employé en poste") },
  sansAcces: {
    titre: traduire("Tout le personnel a un accès"),
    description: traduire("Chaque employé en poste a un compte de caisse actif."),
  },
  sortis: { titre: traduire("Aucun départ enregistré") },
};

/**
 * Kept outside the component so that the table receives the same function at each render.
 */
const cle = ({ id }: EmployeCourant) => id;

/** Everybody who works here, is about to, or did. */
export function OngletEffectif({ ouvrir }: ProprietesOnglet) {
  const personnel = usePersonnel();
  const { donnees, tous, aujourdhui } = personnel;
  const [filtre, setFiltre] = useState<Filtre>("actifs");
  const [saisie, setSaisie] = useState("");
  // The field follows `saisie` at once, while the filtering uses this deferred copy, so a long
  // list does not hold up typing.
  const recherche = useDeferredValue(saisie);
  const { utilisateurs } = donnees;

  const groupes = useMemo((): Record<Filtre, readonly EmployeCourant[]> => {
    // The comparison is strict, so somebody whose last day is today still counts as in post and
    // moves to the departed tomorrow. A departure planned for later changes nothing yet.
    const sortis = tous.filter(({ sortie }) => sortie && sortie.date < aujourdhui);
    // Defined as whoever is not in `sortis`, so nobody falls between the two groups. Contract
    // dates are not looked at, which keeps people hired for a later day in this list.
    const actifs = tous.filter((employe) => !sortis.includes(employe));
    return { actifs, sansAcces: actifs.filter((un) => !accesEmploye(utilisateurs, un).actif), sortis };
  }, [tous, aujourdhui, utilisateurs]);
  const montres = useMemo(() => {
    // Both the search and the searched text lose their accents, so "securite" finds "sécurité".
    // The line break between name and post keeps a match from running from one into the other, and
    // an empty search matches everybody.
    const texte = sansAccents(recherche);
    return groupes[filtre].filter(({ nom, poste }) => sansAccents(`${nom}\n${poste}`).includes(texte));
  }, [groupes, filtre, recherche]);

  // The columns are rebuilt only when the staff data changes, not at each keystroke.
  const colonnes = useMemo(() => colonnesEffectif(personnel), [personnel]);
  const options: { id: Filtre; libelle: string }[] = [
    { id: "actifs", libelle: traduire("En poste") },
    { id: "sansAcces", libelle: traduire("Sans accès") },
    { id: "sortis", libelle: traduire("Partis") },
  ];
  // The export receives the rows on display, so the filter and the search decide what goes into
  // the file, and the button is disabled when there are none. The offer to add an employee appears
  // only under the first tab, with no search typed.
  return (
    <>
      <div className="flex flex-wrap items-center gap-2.5">
        <ChampRecherche
          valeur={saisie}
          onChange={setSaisie}
          placeholder={traduire("Rechercher un employé ou un poste")}
          className="flex-[1_1_11rem]"
        />
        <Onglets
          libelle={traduire("Employés affichés")}
          valeur={filtre}
          onChange={setFiltre}
          options={options.map((option) => ({ ...option, compte: groupes[option.id].length }))}
          className="max-md:order-last"
        />
        <Bouton icone={Download} disabled={!montres.length} onClick={() => exporter(personnel, montres)}>
          {traduire("Exporter")}
        </Bouton>
      </div>
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Effectif")}
          colonnes={colonnes}
          lignes={montres}
          cle={cle}
          onOuvrir={({ id }) => ouvrir({ genre: "employe", employeId: id })}
          vide={
            recherche.trim() ? (
              <EtatVide
                icone={UsersRound}
                titre={traduire("Personne ne correspond")}
                description={traduire("Changez la recherche ou le filtre.")}
              />
            ) : (
              <EtatVide
                icone={UsersRound}
                {...VIDES[filtre]}
                action={
                  filtre === "actifs" && (
                    <Bouton
                      variante="principal"
                      icone={UserPlus}
                      onClick={() => ouvrir({ genre: "ficheEmploye" })}
                    >
                      {traduire("Nouvel employé")}
                    </Bouton>
                  )
                }
              />
            )
          }
        />
      </CadreCarte>
    </>
  );
}

/**
 * Writes a heading row and then one row per employee, in the order shown on screen. Headings and
 * values are matched by position alone, so a column must be added, moved or removed in both lists.
 */
function exporter(personnel: Personnel, employes: readonly EmployeCourant[]): void {
  const { donnees, aujourdhui, libelles } = personnel;
  exporterCsv(traduire("personnel-{jour}.csv", { jour: aujourdhui }), [
    [
      traduire("Nom"),
      traduire("Poste¦emploi"),
      traduire("Contrat"),
      traduire("Embauche"),
      traduire("Fin"),
      traduire("Salaire"),
      traduire("Période"),
      traduire("Téléphone"),
      traduire("Numéro {caisse}", { caisse: libelles.caisse }),
      traduire("Congés restants"),
      traduire("Accès au système"),
    ],
    ...employes.map((employe) => {
      // Missing phone and fund numbers become empty cells, which keeps the later columns in place.
      const { nom, poste, contrat, sortie, salaire, telephone = "", cnps = "" } = employe;
      // The end date is the actual departure if there is one, otherwise the end of the contract,
      // otherwise empty: a contract running to December with a departure in June exports June.
      // Leave balance and access are worked out for each row from the same staff data as the
      // table.
      return [
        nom,
        poste,
        TYPES_CONTRAT[contrat.type],
        contrat.debut,
        sortie?.date ?? contrat.fin ?? "",
        montantPourExport(salaire.montant),
        PERIODES_SALAIRE[salaire.periode],
        telephone,
        cnps,
        soldeConges(donnees, employe, personnel).solde,
        accesEmploye(donnees.utilisateurs, employe).libelle,
      ];
    }),
  ]);
}
