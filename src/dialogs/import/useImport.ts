import { useEffect, useMemo, useState } from "react";
import { nouvelId } from "@/core/data/ecrireDocument";
import { ActionAnnulee, texteEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { corrigerLigne, decoderTexte, lireCsv, type TableauCsv } from "@/domain/catalogue/import/lireCsv";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { rafraichirCatalogue } from "@/writers/catalogue/rafraichirCatalogue";
import {
  type ChampLigne,
  etatLigne,
  GENRES_IMPORT,
  type GenreImport,
  type Importation,
  type Lecture,
  type LigneImport,
  messageErreurImport,
} from "./genresImport";

export interface FichierLu {
  nom: string;
  tableau: TableauCsv;
  lecture: Lecture;
  /** Lines that were refused at their entry, and why. */
  refus: ReadonlyMap<number, string>;
}

/** A file with what was put right in it here. As it came, it is soon chosen again. */
interface SaisieImport {
  fichier?: Pick<FichierLu, "nom" | "tableau"> & { refus: readonly (readonly [number, string])[] };
}

export type Textes = Partial<Record<ChampLigne, string>>;

async function lireFichier(fichier: File): Promise<TableauCsv> {
  const texte = decoderTexte(await fichier.arrayBuffer());
  if (texte.includes("\0"))
    throw new Error(
      traduire(
        "Ce fichier n’est pas au format CSV : ouvrez-le dans votre tableur et enregistrez-le sous ce format.",
      ),
    );
  const tableau = lireCsv(texte);
  if (tableau.lignes.length < 2) throw new Error(traduire("Le fichier ne contient aucune ligne à importer."));
  return tableau;
}

const pretesDe = ({ lecture, refus }: FichierLu): readonly LigneImport[] =>
  lecture.lignes.filter((ligne) => etatLigne(ligne) === "prete" && !refus.has(ligne.ligne));

/** What an import has to go through: a file, its lines, their entry; then back to those that were refused. */
export function useImport(genre: GenreImport) {
  const { lire, importer, surStation } = GENRES_IMPORT[genre];
  const formulaire = useFormulaire<SaisieImport>({ depart: () => ({}) });
  const [fichier, setFichier] = useState<FichierLu>();
  const [importation, setImportation] = useState<Importation>();
  const [occupe, setOccupe] = useState(false);
  const [echec, setEchec] = useState("");

  const pretes = useMemo(() => (fichier ? pretesDe(fichier) : []), [fichier]);

  const occuper = async (action: () => Promise<unknown>) => {
    setOccupe(true);
    setEchec("");
    try {
      await action();
    } catch (erreur) {
      setEchec(texteEchec(erreur));
    }
    setOccupe(false);
  };

  /** What came in a moment ago, or by a request whose answer was lost, is there already. */
  const mettreAJour = async () => {
    if (!surStation) await rafraichirCatalogue();
  };
  const verifier = async (nom: string, tableau: TableauCsv, refus: FichierLu["refus"]) => {
    // Without network the lines can be looked at; they wait for it to come in.
    await mettreAJour().catch(() => {});
    setImportation(undefined);
    setFichier({ nom, tableau, lecture: lire(tableau), refus });
  };

  const corrige = useValeurs(formulaire, (valeurs) => valeurs.fichier);
  // It comes back after an interruption, and goes when somebody begins again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: follows what is kept, not what is shown
  useEffect(() => {
    if (!corrige) setFichier(undefined);
    else if (!fichier) void occuper(() => verifier(corrige.nom, corrige.tableau, new Map(corrige.refus)));
  }, [corrige]);

  const mener = async (de: Importation) => {
    setImportation(de);
    try {
      await de.mener();
      const { faits, total } = de.etat.getState();
      if (faits === total) formulaire.abandonner();
    } catch (erreur) {
      const { faits, refuses } = de.etat.getState();
      if (erreur instanceof ActionAnnulee && !faits && !refuses.length) setImportation(undefined);
      throw erreur;
    }
  };

  /** What is wrong with a line as it would be with other texts, the other lines left aside: they are many. */
  const relire = (ligne: number, textes: Textes): readonly string[] => {
    const { tableau, lecture } = fichier as FichierLu;
    const [entete = [], cellules = []] = [tableau.lignes[0], tableau.lignes[ligne - 1]];
    const seule = { ...tableau, lignes: [entete, cellules] };
    return lire(corrigerLigne(seule, 2, lecture.colonnes, textes)).lignes[0]?.erreurs ?? [];
  };

  const corriger = (ligne: number, textes: Textes) => {
    const { tableau: ancien, lecture, ...reste } = fichier as FichierLu;
    const tableau = corrigerLigne(ancien, ligne, lecture.colonnes, textes);
    const relue = lire(tableau);
    // Another line of the file may have the same code.
    const [erreur] = relue.lignes[ligne - 2]?.erreurs ?? [];
    if (erreur) throw new Error(messageErreurImport(erreur));
    const refus = new Map(reste.refus);
    refus.delete(ligne);
    setFichier({ ...reste, tableau, refus, lecture: relue });
    formulaire.changer({ fichier: { ...reste, tableau, refus: [...refus] } });
  };

  return {
    formulaire,
    fichier,
    pretes,
    importation,
    occupe,
    echec,
    choisir: (choisi: File) =>
      occuper(async () => {
        setFichier(undefined);
        formulaire.abandonner();
        await verifier(choisi.name, await lireFichier(choisi), new Map());
      }),
    relire,
    corriger,
    lancer: () =>
      occuper(async () => {
        if (!fichier) return;
        await mettreAJour();
        const relu = { ...fichier, lecture: lire(fichier.tableau) };
        setFichier(relu);
        const lignes = pretesDe(relu);
        if (lignes.length) await mener(importer(lignes, auteurCourant(), nouvelId()));
      }),
    reprendre: () => occuper(async () => importation && mener(importation)),
    revoir: () =>
      occuper(async () => {
        if (!fichier || !importation) return;
        const { refuses } = importation.etat.getState();
        const refus = refuses.map(({ element, motif }): [number, string] => [element.ligne, motif]);
        await verifier(fichier.nom, fichier.tableau, new Map(refus));
      }),
  };
}

export type SuiteImport = ReturnType<typeof useImport>;
