/*
 * Shows the register of device numbers as a searchable table. The register, the stock levels and
 * the articles come from the local store, and three local states narrow them: the search text, the
 * status tab and the chosen article. The article is applied first, so the tab counts, the rows and
 * the notices start from the same reduced register. Above the table, two notices name the articles
 * whose level and known numbers disagree. Pressing a row hands its number to `ouvrir`.
 */
import { Smartphone } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommesPar } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateSerie } from "@/core/settings/dates";
import { PastilleGarantie, PastilleStatutSerie } from "@/dialogs/articles/PastillesSerie";
import { stockCourant } from "@/domain/stock/niveaux";
import { type EtatNumeroSerie, etatNumerosSerie, type StatutSerie } from "@/domain/stock/series";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { nomArticle } from "../log/journalStock";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { dateSerie, ecartsNumeros, seriesAffichees } from "./listeSeries";

/**
 * Kept outside the component so that the table gets the same function on each render.
 */
const cle = ({ numero }: EtatNumeroSerie) => numero;

/** Every device by its number: in stock, sold with its warranty, or gone. */
export function OngletSeries({ ouvrir }: ProprietesOnglet) {
  // The selector has to give back the same map while the data is unchanged: `useStore` compares
  // results by identity, and a fresh map on each call would make it render over and over.
  const registre = useStore(donneesLocales, etatNumerosSerie);
  const etats = useStore(donneesLocales, stockCourant);
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const [recherche, setRecherche] = useState("");
  const [statut, setStatut] = useState<StatutSerie>("stock");
  // Id of the article picked in the list. While none is picked, the whole register is used.
  const [choisi, setChoisi] = useState("");

  // Articles offered in the list and checked by the notices. One that is no longer active stays as
  // long as some number refers to it, so that its sold or gone devices can still be reached.
  const suivis = useMemo(() => {
    const connus = new Set([...registre.values()].map(({ articleId }) => articleId));
    return articles.filter(({ _id, serie, actif }) => serie && (actif || connus.has(_id)));
  }, [articles, registre]);
  // Stays a map by number, as `seriesAffichees` expects a register. With A1 and A2 of S20 and B1
  // of S40, picking S20 leaves A1 and A2. Without a pick the register itself goes through,
  // uncopied.
  const siens = useMemo(
    () => (choisi ? new Map([...registre].filter(([, { articleId }]) => articleId === choisi)) : registre),
    [registre, choisi],
  );
  // Rebuilt when the articles change, since the article column looks its names up in them.
  const colonnes = useMemo(
    (): readonly Colonne<EtatNumeroSerie>[] => [
      {
        cle: "numero",
        titre: traduire("Numéro"),
        cellule: ({ numero }) => <span className="chiffres">{numero}</span>,
      },
      {
        cle: "article",
        titre: traduire("Article"),
        cellule: ({ articleId }) => nomArticle(articles, articleId),
        carte: "sousTitre",
      },
      { cle: "statut", titre: traduire("Statut"), cellule: PastilleStatutSerie, largeur: 9, carte: "valeur" },
      {
        cle: "date",
        titre: traduire("Date"),
        // A device without any known instant gets an empty cell: the formatter is not reached.
        cellule: (etat) => dateSerie(etat) && formaterDateSerie(dateSerie(etat)),
        largeur: 8,
        carte: "sousTitre",
      },
      {
        cle: "garantie",
        titre: traduire("Garantie"),
        // Only a sale that carries a warranty shows one; devices in stock leave the cell blank.
        cellule: (etat) => etat.vente?.garantie && <PastilleGarantie etat={etat} />,
        largeur: 15,
        carte: "sousTitre",
      },
    ],
    [articles],
  );
  // Spaces alone are no search. During a real one the status tabs are hidden, because
  // `seriesAffichees` then ignores the status and finds a number wherever it went.
  const cherche = recherche.trim() !== "";
  // Adds 1 for each number under its status. A status that no number has is absent from the
  // result, hence the `?? 0` on each tab.
  const nombres = sommesPar(
    siens.values(),
    (etat) => etat.statut,
    () => 1,
  );
  // The notices speak of stock, so they belong to the "stock" tab without a search. Elsewhere an
  // empty list goes in and both come back empty, which hides them.
  const affiches = !cherche && statut === "stock" ? suivis : [];
  // The articles must be cut down like the register. With S20 picked, `siens` holds no number of
  // S40, and an S40 with 2 units and 2 numbers would wrongly be told as 2 units without a number.
  const { sansNumero, sansUnite } = ecartsNumeros(
    affiches.filter(({ _id }) => !choisi || _id === choisi),
    siens,
    etats,
  );

  return (
    <>
      {sansUnite.length > 0 && (
        <Encart ton="alerte">
          {sansUnite.join(" · ")}
          {" — "}
          {traduire(
            "un appareil est sorti sans son numéro, ou deux fois : déclarez la sortie de celui qui manque, puis comptez l’article.",
          )}
        </Encart>
      )}
      {sansNumero.length > 0 && (
        <Encart>
          {sansNumero.join(" · ")}
          {" — "}
          {traduire(
            "elles se vendent en saisissant leur numéro ; les prochaines réceptions les enregistrent.",
          )}
        </Encart>
      )}
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Numéros de série")}
          outils={{
            recherche: {
              valeur: recherche,
              onChange: setRecherche,
              placeholder: traduire("IMEI, n° de série ou derniers chiffres"),
            },
            filtre: !cherche && (statut !== "stock" || !!choisi),
            filtres: (
              <>
                {suivis.length > 1 && (
                  <ListeDeroulante
                    aria-label={traduire("Article")}
                    value={choisi}
                    onChange={({ target }) => setChoisi(target.value)}
                  >
                    <option value="">{traduire("Tous les articles")}</option>
                    {suivis.map(({ _id, nom }) => (
                      <option key={_id} value={_id}>
                        {nom}
                      </option>
                    ))}
                  </ListeDeroulante>
                )}
                {!cherche && (
                  <Onglets
                    libelle={traduire("Statut")}
                    valeur={statut}
                    onChange={setStatut}
                    options={[
                      { id: "stock", libelle: traduire("En stock"), compte: nombres.get("stock") ?? 0 },
                      { id: "vendu", libelle: traduire("Vendus"), compte: nombres.get("vendu") ?? 0 },
                      { id: "sorti", libelle: traduire("Sortis"), compte: nombres.get("sorti") ?? 0 },
                    ]}
                  />
                )}
              </>
            ),
          }}
          colonnes={colonnes}
          lignes={useMemo(() => seriesAffichees(siens, recherche, statut), [siens, recherche, statut])}
          cle={cle}
          onOuvrir={({ numero }) => ouvrir({ genre: "serie", numero })}
          vide={
            <EtatVide
              icone={Smartphone}
              titre={cherche ? traduire("Aucun numéro trouvé") : traduire("Aucun appareil")}
              description={
                cherche
                  ? traduire("Saisissez au moins 3 caractères : le numéro entier ou ses derniers chiffres.")
                  : traduire(
                      "Les numéros viennent des réceptions des articles suivis à l’unité (Stock › article › Suivi à l’unité).",
                    )
              }
            />
          }
        />
      </CadreCarte>
    </>
  );
}
