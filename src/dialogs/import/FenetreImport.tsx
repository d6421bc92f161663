/*
 * Leads an import through three steps in one window: choosing a file, checking its lines,
 * following their entry. The state lives in useImport, and the step is worked out from it instead
 * of being stored. A file picked in the hidden input goes to suite.choisir, suite.lancer starts
 * the entry, and once `importation` exists it replaces both the content and the footer.
 */
import { Download, FileSpreadsheet, Upload } from "lucide-react";
import { useRef } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier } from "@/core/settings/formats";
import { exporterCsv } from "@/devices/output/fichiers";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { FilEtapes } from "@/ui/blocks/Etapes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { useEcranAllume } from "@/ui/blocks/useEcranAllume";
import { GardeSaisie } from "@/ui/forms/CadreFormulaire";
import { GENRES_IMPORT, type GenreImport, titreChamp } from "./genresImport";
import { LignesFichier } from "./LignesFichier";
import { PiedImport, SuiviImport } from "./SuiviImport";
import { useImport } from "./useImport";

interface Proprietes {
  genre: GenreImport;
  onFermer: () => void;
}

/** Android names the type of these files in its own way, and would show none. */
const TYPES_CSV = ".csv,text/csv,text/comma-separated-values";

/** Brings in articles, clients or suppliers from a spreadsheet: the file, its lines with what is wrong, their entry. */
function FenetreImport({ genre, onFermer }: Proprietes) {
  // `modele` and `exemples` make up the template to download: the titles of the fields first, then
  // the sample rows.
  const { titre, aide, modele, exemples } = GENRES_IMPORT[genre];
  const suite = useImport(genre);
  const { formulaire, fichier, pretes, importation, occupe, echec } = suite;
  useEcranAllume(occupe);
  // The file input is hidden, and the visible button reaches it through this ref.
  const choix = useRef<HTMLInputElement>(null);
  const choisir = () => choix.current?.click();

  // Used by the first two steps, so another file can be picked while the lines are being checked.
  // Just one step is drawn at a time, so the buttons don't appear twice. The template is offered
  // as long as there is no file.
  const boutonsFichier = (
    <div className="flex flex-wrap items-center gap-2">
      <Bouton
        variante={fichier ? "secondaire" : "principal"}
        icone={Upload}
        chargement={occupe}
        onClick={choisir}
      >
        {fichier ? traduire("Choisir un autre fichier") : traduire("Choisir le fichier")}
      </Bouton>
      {!fichier && (
        <Bouton
          icone={Download}
          onClick={() =>
            exporterCsv(traduire("modele-{genre}.csv", { genre }), [modele.map(titreChamp), ...exemples])
          }
        >
          {traduire("Télécharger le modèle")}
        </Bouton>
      )}
      {fichier && <span className="min-w-0 truncate text-petit text-encre-2">{fichier.nom}</span>}
    </div>
  );

  // All three steps are described at each render, though one is shown. The `&&` guards keep the
  // later ones empty until their data exists.
  const etapes = [
    {
      cle: "fichier",
      titre: traduire("Fichier"),
      contenu: (
        <>
          {boutonsFichier}
          <p className="text-petit text-encre-2">{aide()}</p>
        </>
      ),
    },
    {
      cle: "lignes",
      titre: traduire("Vérification"),
      contenu: fichier && (
        <>
          {boutonsFichier}
          <LignesFichier genre={genre} fichier={fichier} suite={suite} />
        </>
      ),
    },
    {
      cle: "import",
      titre: traduire("Import"),
      contenu: importation && <SuiviImport importation={importation} occupe={occupe} />,
    },
  ];
  // The import is tested first because the file may still be set beside it: with both present the
  // rank is 2, with a file alone 1.
  const rang = importation ? 2 : fichier ? 1 : 0;
  // Counts the lines that can go in, not those of the file. At zero the import button is disabled.
  const nombre = pretes.length;

  // During an entry, closing calls importation.arreter and not onFermer, so the window stays open
  // to show what came in. Once the entry has stopped, closing leaves as usual.
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={FileSpreadsheet}
      titre={titre}
      description={traduire(
        "Un fichier CSV enregistré depuis Excel, LibreOffice ou Google Sheets ; la première ligne nomme les colonnes.",
      )}
      retenue={occupe}
      onFermer={occupe && importation ? importation.arreter : onFermer}
      pied={
        importation ? (
          <PiedImport
            suite={suite}
            importation={importation}
            onFermer={() => {
              // GardeSaisie watches this same form, so its entry is dropped before the window is
              // closed.
              formulaire.abandonner();
              onFermer();
            }}
          />
        ) : (
          <>
            <BoutonQuitter onClick={onFermer} />
            <Bouton variante="principal" disabled={!nombre || occupe} onClick={suite.lancer}>
              {nombre
                ? traduirePluriel(nombre, "Importer {n} ligne", "Importer {n} lignes", {
                    n: formaterEntier(nombre),
                  })
                : traduire("Importer")}
            </Bouton>
          </>
        )
      }
    >
      <div className="flex flex-col gap-4">
        <FilEtapes etapes={etapes} rang={rang} />
        <GardeSaisie de={formulaire} />
        <Refus>{echec}</Refus>
        {etapes[rang]?.contenu}
      </div>
      <input
        ref={choix}
        type="file"
        hidden
        aria-label={traduire("Fichier CSV")}
        accept={TYPES_CSV}
        onChange={({ target }) => {
          // A cancelled choice gives an empty list, or no list at all, and `choisi` is then
          // undefined: the file already read stays in place.
          const [choisi] = target.files ?? [];
          // The same file can be chosen again, once it was mended.
          if (choisi) void suite.choisir(choisi);
          // Browsers fire no change event when the same file is picked twice in a row, hence the
          // reset. `choisi` already holds the file, so clearing the input doesn't take it away.
          target.value = "";
        }}
      />
    </Fenetre>
  );
}

/**
 * One component for each kind, so whoever opens the window has just onFermer to give.
 */
export const FenetreImportArticles = ({ onFermer }: Pick<Proprietes, "onFermer">) => (
  <FenetreImport genre="articles" onFermer={onFermer} />
);

export const FenetreImportClients = ({ onFermer }: Pick<Proprietes, "onFermer">) => (
  <FenetreImport genre="clients" onFermer={onFermer} />
);

export const FenetreImportFournisseurs = ({ onFermer }: Pick<Proprietes, "onFermer">) => (
  <FenetreImport genre="fournisseurs" onFermer={onFermer} />
);
