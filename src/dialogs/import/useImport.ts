import { useMemo, useState } from "react";
import { nouvelId } from "@/core/data/ecrireDocument";
import { texteEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { corrigerLigne, decoderTexte, lireCsv, type TableauCsv } from "@/domain/catalogue/import/lireCsv";
import { rafraichirCatalogue } from "@/writers/catalogue/rafraichirCatalogue";
import {
  type ChampLigne,
  etatLigne,
  GENRES_IMPORT,
  type GenreImport,
  type Importation,
  type Lecture,
} from "./genresImport";

export interface FichierLu {
  nom: string;
  tableau: TableauCsv;
  lecture: Lecture;
  /** Lines that were refused at their entry, and why. */
  refus: ReadonlyMap<number, string>;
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

/** What an import has to go through: a file, its lines, their entry; then back to those that were refused. */
export function useImport(genre: GenreImport) {
  const { lire, importer } = GENRES_IMPORT[genre];
  const [fichier, setFichier] = useState<FichierLu>();
  const [importation, setImportation] = useState<Importation>();
  const [occupe, setOccupe] = useState(false);
  const [echec, setEchec] = useState("");

  const pretes = useMemo(
    () =>
      fichier?.lecture.lignes.filter(
        (ligne) => etatLigne(ligne) === "prete" && !fichier.refus.has(ligne.ligne),
      ) ?? [],
    [fichier],
  );

  const occuper = async (action: () => Promise<void>) => {
    setOccupe(true);
    setEchec("");
    try {
      await action();
    } catch (erreur) {
      setEchec(texteEchec(erreur));
    }
    setOccupe(false);
  };

  /** Compared with the latest catalogue: what came in a moment ago is there already. */
  const verifier = async (nom: string, tableau: TableauCsv, refus: FichierLu["refus"]) => {
    await rafraichirCatalogue().catch(() => {});
    setImportation(undefined);
    setFichier({ nom, tableau, lecture: lire(tableau), refus });
  };

  const mener = (de: Importation) =>
    occuper(async () => {
      try {
        await de.mener();
      } catch (erreur) {
        const { faits, refuses } = de.etat.getState();
        if (!faits && !refuses.length) setImportation(undefined);
        throw erreur;
      }
    });

  const corriger = (ligne: number, textes: Textes): FichierLu | undefined => {
    if (!fichier) return undefined;
    const tableau = corrigerLigne(fichier.tableau, ligne, fichier.lecture.colonnes, textes);
    const refus = new Map(fichier.refus);
    refus.delete(ligne);
    return { ...fichier, tableau, refus, lecture: lire(tableau) };
  };

  return {
    fichier,
    pretes,
    importation,
    occupe,
    echec,
    choisir: (choisi: File) =>
      occuper(async () => {
        setFichier(undefined);
        await verifier(choisi.name, await lireFichier(choisi), new Map());
      }),
    /** The file as it would be with other texts in a line. */
    corriger,
    garder: setFichier,
    lancer: () => {
      const nouvelle = importer(pretes, auteurCourant(), nouvelId());
      setImportation(nouvelle);
      return mener(nouvelle);
    },
    reprendre: () => importation && mener(importation),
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
