/*
 * Shows the lines of a file grouped by state, and opens the one that is pressed for correction.
 * trierLignes gives each line its state and its reason and puts the groups in order, while
 * colonnesLignes sets the columns of the kind between those shared by all kinds. A file without
 * its obligatory columns gets a message in place of the table. The lines ready for import also
 * serve to announce how many categories will be created.
 */
import { FileSpreadsheet } from "lucide-react";
import { useMemo, useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, sansCoupure } from "@/core/settings/formats";
import { cleNom } from "@/core/settings/textes";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { FenetreCorrigerLigne } from "./FenetreCorrigerLigne";
import {
  type EtatLigne,
  etatLigne,
  GENRES_IMPORT,
  type GenreImport,
  type LigneImport,
  motifsLigne,
  titreChamp,
} from "./genresImport";
import type { FichierLu, SuiteImport } from "./useImport";

/** What has to be mended comes first. */
const ORDRE: readonly EtatLigne[] = ["refusee", "prete", "presente"];

/**
 * groupeLigne returns these titles as the group of a line, so two states with the same wording
 * would share one group.
 */
const TITRES: Record<EtatLigne, string> = {
  refusee: traduire("À corriger"),
  prete: traduire("Prêtes à importer"),
  presente: traduire("Déjà enregistrées"),
};

/**
 * `motif` is "" for a line that has nothing to report.
 */
interface LigneTriee {
  ligne: LigneImport;
  etat: EtatLigne;
  motif: string;
}

/**
 * The number of the line in the file serves as key, since two lines may well have the same name.
 */
const cleLigne = ({ ligne }: LigneTriee) => String(ligne.ligne);
const groupeLigne = ({ etat }: LigneTriee) => TITRES[etat];

function trierLignes({ lecture, refus }: FichierLu): readonly LigneTriee[] {
  const lignes = lecture.lignes.map((ligne): LigneTriee => {
    // A refusal goes before the line's own state: a line without reading errors is still listed as
    // to be mended, with the text of that refusal.
    const refuse = refus.get(ligne.ligne);
    return refuse
      ? { ligne, etat: "refusee", motif: refuse }
      : { ligne, etat: etatLigne(ligne), motif: motifsLigne(ligne) };
  });
  return ORDRE.flatMap((etat) => lignes.filter((ligne) => ligne.etat === etat));
}

const texteEtat = ({ ligne, etat, motif }: LigneTriee) => {
  if (etat === "refusee") return <span className="text-danger">{sansCoupure(motif)}</span>;
  if (etat === "presente") return <span className="text-encre-3">{motif}</span>;
  // `attendu` is looked for with `in` because contact lines don't have it. The test comes before
  // that of `motif`, so an awaited line shows this text and not what it repeats.
  if ("attendu" in ligne && ligne.attendu)
    return <span className="text-succes">{traduire("Au catalogue, sans son stock de départ")}</span>;
  // A ready line can still have a reason, such as a name repeated from another line. It is shown
  // as a warning and doesn't hold the line back.
  return motif ? (
    <span className="text-alerte">{motif}</span>
  ) : (
    <span className="text-succes">{traduire("Prête¦import")}</span>
  );
};

/**
 * The columns of the kind come after the number and the name and before the state, whatever the
 * kind.
 */
function colonnesLignes(genre: GenreImport): readonly Colonne<LigneTriee>[] {
  return [
    {
      cle: "ligne",
      titre: traduire("Ligne"),
      cellule: ({ ligne }) => formaterEntier(ligne.ligne),
      droite: true,
      largeur: 4.5,
    },
    { cle: "nom", titre: traduire("Nom"), cellule: ({ ligne }) => ligne.nom, carte: "titre" },
    ...GENRES_IMPORT[genre].colonnes,
    { cle: "etat", titre: traduire("État"), cellule: texteEtat, largeur: 15, carte: "sousTitre" },
  ];
}

/** Categories and sub-categories that the file names and nobody made yet. */
function categoriesACreer(lignes: readonly LigneImport[]): number {
  // The categories are read once at the call, without a subscription. The count is made again when
  // the ready lines change, not when a category is added elsewhere.
  const { categories } = donneesLocales.getState();
  const parId = indexerParId(categories);
  // A key is the parent's name, a bar, then the category's own name. A main category has nothing
  // before the bar, and one sub-category name under two parents gives two different keys.
  const connues = new Set(
    categories.map(({ nom, parentId = "" }) => `${cleNom(parId.get(parentId)?.nom ?? "")}|${cleNom(nom)}`),
  );
  const nommees = lignes.flatMap((ligne) => {
    // Contacts have no category, and an awaited article is already in the catalogue, so neither
    // names one to create.
    if (!("categorie" in ligne) || ligne.attendu) return [];
    const principale = cleNom(ligne.categorie);
    // A line with a sub-category names two keys, its main category and the pair. Without one, the
    // empty array disappears in `flat`.
    return [
      `|${principale}`,
      ligne.sousCategorie ? `${principale}|${cleNom(ligne.sousCategorie)}` : [],
    ].flat();
  });
  // The set counts a category once however many lines name it: three lines under a new "Hygiène"
  // with a new "Savons" give 2, not 6.
  return new Set(nommees.filter((nom) => !connues.has(nom))).size;
}

interface Proprietes {
  genre: GenreImport;
  fichier: FichierLu;
  suite: SuiteImport;
}

/** Every line of the file with its state; a press opens it to mend it. */
export function LignesFichier({ genre, fichier, suite }: Proprietes) {
  // The line open for correction; undefined when that window is closed.
  const [ouverte, setOuverte] = useState<LigneImport>();
  // The sorting is tied to the identity of `fichier`: a file changed in place wouldn't be sorted
  // again.
  const lignes = useMemo(() => trierLignes(fichier), [fichier]);
  const colonnes = useMemo(() => colonnesLignes(genre), [genre]);
  // Counted from the ready lines alone, so a refused line adds its categories once it has been
  // mended.
  const categories = useMemo(() => categoriesACreer(suite.pretes), [suite.pretes]);
  const { manquantes, ignorees } = fichier.lecture;
  // This return stands after the hooks, which React needs to be called in the same order at each
  // render.
  if (manquantes.length)
    return (
      <Encart ton="danger" role="alert">
        {traduire(
          "Colonnes obligatoires absentes : {colonnes}. Vérifiez la première ligne du fichier, ou partez du modèle.",
          { colonnes: manquantes.map(titreChamp).join(", ") },
        )}
      </Encart>
    );
  return (
    <>
      {ignorees.length > 0 && (
        <p className="text-petit wrap-anywhere text-encre-2">
          {traduirePluriel(
            ignorees.length,
            "Colonne ignorée : {colonnes}",
            "Colonnes ignorées : {colonnes}",
            { colonnes: ignorees.join(", ") },
          )}
        </p>
      )}
      {categories > 0 && (
        <Pastille className="self-start">
          {traduirePluriel(categories, "{n} catégorie à créer", "{n} catégories à créer")}
        </Pastille>
      )}
      <div className="-mx-5 border-t border-trait sm:-mx-6">
        <Tableau
          libelle={traduire("Lignes du fichier")}
          colonnes={colonnes}
          lignes={lignes}
          cle={cleLigne}
          groupe={groupeLigne}
          onOuvrir={({ ligne }) => setOuverte(ligne)}
          vide={<EtatVide icone={FileSpreadsheet} titre={traduire("Aucune ligne")} />}
        />
      </div>
      {ouverte && (
        <FenetreCorrigerLigne
          ligne={ouverte}
          fichier={fichier}
          suite={suite}
          onFermer={() => setOuverte(undefined)}
        />
      )}
    </>
  );
}
