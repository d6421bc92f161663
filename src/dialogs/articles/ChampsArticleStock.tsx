/*
 * Supplies the fields from which the forms of a stock article are built. Each asks for just the
 * values it touches, so forms with different sets of values can share them. The state lives in the
 * form passed as `de`: fields write there and read back through `useValeurs`, so a new unit
 * changes the labels and suffixes that name it at once. Nothing here saves: what is shown follows
 * the values being edited, which may not be stored yet.
 */
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { SaisieArticle } from "@/domain/stock/articleSaisi";
import { estConsigne } from "@/domain/stock/emballages";
import { stockCourant } from "@/domain/stock/niveaux";
import { quantiteEnStock, uniteAccordee, unitesProposees } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante, SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";

/** Fields that every form of a stock article shares. */
type De<Champs extends keyof SaisieArticle> = { de: Formulaire<Pick<SaisieArticle, Champs>> };

/**
 * `n` just chooses singular or plural: 1 for a cost per unit, 2 for quantities. It is a hook, so
 * call it unconditionally.
 */
const useUnite = (de: De<"unite">["de"], n = 1): string =>
  uniteAccordee(
    useValeurs(de, ({ unite }) => unite),
    n,
  );

export function ChampUnite({ de }: De<"unite">) {
  // An article from elsewhere may have a unit of its own.
  const { unite: sienne } = de.etat.getInitialState().valeurs;
  const connues = unitesProposees(useReglagesCourants());
  // With "kg" and "pièce" known and "fût" on the article, the list is "fût", "kg", "pièce". The
  // unit comes from the initial values, so it stays on offer after another one is picked; without
  // it the list would have no option for the article's own unit.
  const unites = connues.includes(sienne) ? connues : [sienne, ...connues];
  return (
    <ChampDe de={de} nom="unite" libelle={traduire("Unité de comptage")}>
      {(champ) => (
        <SaisieListe {...champ}>
          {unites.map((unite) => (
            <option key={unite} value={unite}>
              {uniteAccordee(unite, 1)}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

/**
 * `nom` says which of the two values is edited; both are typed in the unit of the article.
 */
interface ProprietesQuantite extends De<"unite" | "stock" | "seuil"> {
  nom: "stock" | "seuil";
  libelle: string;
  aide: string;
}

/**
 * An empty stock is shown as still to be counted, which isn't the same as 0. An empty threshold
 * shows 0.
 */
export function ChampQuantiteArticle({ de, nom, ...reste }: ProprietesQuantite) {
  const unites = useUnite(de, 2);
  return (
    <ChampDe de={de} nom={nom} {...reste}>
      {(champ) => (
        <SaisieDecimale
          {...champ}
          suffixe={unites}
          placeholder={nom === "stock" ? traduire("À compter") : "0"}
        />
      )}
    </ChampDe>
  );
}

interface ProprietesCout extends De<"unite" | "cout"> {
  /**
   * A function, because the label names the unit and the unit can change while the form is open.
   */
  libelle: (unite: string) => string;
  aide: string;
}

export const ChampCout = ({ de, libelle, aide }: ProprietesCout) => (
  <ChampDe de={de} nom="cout" libelle={libelle(useUnite(de))} aide={aide}>
    {(champ) => <SaisieSomme {...champ} />}
  </ChampDe>
);

/** What an article is bought by: a crate of 24 bottles. */
export function ChampsLot({ de }: De<"unite" | "parLot" | "nomLot" | "tailleLot">) {
  const unites = useUnite(de, 2);
  // Switching this off hides the two fields below but sends no change for them: only `parLot` is
  // passed to the form.
  const parLot = useValeurs(de, (valeurs) => valeurs.parLot);
  // A name made of spaces counts as none, and the label then falls back to the word "lot".
  const lot = useValeurs(de, ({ nomLot }) => nomLot.trim());
  return (
    <>
      <InterrupteurAide
        titre={traduire("Acheté par lot")}
        aide={traduire("Casier, carton, pack : les réceptions et comptages peuvent se faire par lot.")}
        actif={parLot}
        onChange={(actif) => de.changer({ parLot: actif })}
      />
      {parLot && (
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe de={de} nom="nomLot" libelle={traduire("Nom du lot")}>
            {(champ) => <SaisieTexte {...champ} maxLength={20} placeholder={traduire("casier")} />}
          </ChampDe>
          <ChampDe
            de={de}
            nom="tailleLot"
            libelle={traduire("Nombre de {unites} par {lot}", {
              unites,
              lot: lot ? uniteAccordee(lot, 1) : traduire("lot"),
            })}
          >
            {(champ) => <SaisieDecimale {...champ} decimales={0} max={9999} />}
          </ChampDe>
        </div>
      )}
    </>
  );
}

/**
 * A delay of 3 gives "livre en 3 j"; 0 means delivery on the same day, not an unknown delay.
 */
const texteDelai = (jours: number) =>
  jours ? traduire("livre en {n} j", { n: jours }) : traduire("livre le jour même");

/**
 * Offers the active suppliers, and the one the article had when the form opened even if it has
 * since become inactive. Otherwise the list couldn't show the current choice, and the supplier
 * would seem to be missing. The empty id stands for no supplier.
 */
export function ChampFournisseur({ de }: De<"fournisseurId">) {
  const { fournisseurs } = useListes();
  const { fournisseurId: sien } = de.etat.getInitialState().valeurs;
  return (
    <ChampDe
      de={de}
      nom="fournisseurId"
      libelle={traduire("Fournisseur habituel")}
      aide={traduire("Regroupe les suggestions de commande.")}
    >
      {(champ) => (
        <SaisieListe {...champ}>
          <option value="">{traduire("Aucun")}</option>
          {fournisseurs
            .filter(({ _id, actif }) => actif || _id === sien)
            .map(({ _id, nom, delai }) => (
              <option key={_id} value={_id}>
                {`${nom} · ${texteDelai(delai)}`}
              </option>
            ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

/**
 * The switch isn't wrapped in `ChampDe`, so its state and its change are wired to the form by
 * hand.
 */
export const ChampPerissable = ({ de }: De<"perissable">) => (
  <InterrupteurAide
    titre={traduire("Denrée périssable")}
    aide={traduire("Les réceptions demandent une date limite ; les lots proches de leur date sont signalés.")}
    actif={useValeurs(de, ({ perissable }) => perissable)}
    onChange={(perissable) => de.changer({ perissable })}
  />
);

/**
 * The cast of `target.value` holds because the options are exactly "", "imei" and "serie". The
 * compiler can't check a new option against the type, so change both together.
 * `FenetreNumeroSerie` words its texts and sets its IMEI check by the value "imei".
 */
export const ChampSerie = ({ de }: De<"serie">) => (
  <ChampDe
    de={de}
    nom="serie"
    libelle={traduire("Suivi à l’unité")}
    aide={traduire(
      "Téléphones, ordinateurs, appareils : chaque unité a son numéro, saisi à la réception, choisi à la vente et imprimé sur le ticket (garantie, retours).",
    )}
  >
    {({ valeur, onChange }) => (
      <ListeDeroulante
        value={valeur}
        onChange={({ target }) => onChange(target.value as SaisieArticle["serie"])}
      >
        <option value="">{traduire("Non : compté en quantité")}</option>
        <option value="imei">{traduire("IMEI (téléphones), contrôlé à la saisie")}</option>
        <option value="serie">{traduire("Numéro de série")}</option>
      </ListeDeroulante>
    )}
  </ChampDe>
);

/** Nobody counts what is archived: what it holds by mistake would be worth something for ever. */
export function ChampActif({ de, article }: De<"actif"> & { article: Article }) {
  // The value in the form, not the saved one: the warning below appears as soon as the switch is
  // turned off, while there is still time to adjust the stock.
  const actif = useValeurs(de, (valeurs) => valeurs.actif);
  // Undefined when the article has no stock entry, and then there is no warning. The selector
  // gives the entry itself; an object built here would count as a change each time the store is
  // read. Any value other than 0 warns, a negative one included, except for articles that
  // `estConsigne` accepts.
  const etat = useStore(donneesLocales, (donnees) => stockCourant(donnees).get(article._id));
  return (
    <>
      <InterrupteurAide
        titre={traduire("Suivi actif")}
        aide={traduire("Un article archivé n'est plus suivi ni compté ; son historique est conservé.")}
        actif={actif}
        onChange={(suivi) => de.changer({ actif: suivi })}
      />
      {!actif && !!etat?.valeur && !estConsigne(article) && (
        <Encart ton="alerte">
          {traduire(
            "Il garde {quantite} dans la valeur du stock ; si c’est une erreur, ajustez d’abord le stock à 0.",
            { quantite: quantiteEnStock(etat) },
          )}
        </Encart>
      )}
    </>
  );
}

/** `vendu`: the article is sold as it is. */
export const ChampBloquer = ({ de, vendu = false }: De<"bloquer"> & { vendu?: boolean }) => (
  <InterrupteurAide
    titre={vendu ? traduire("Vente bloquée à zéro") : traduire("Indisponible quand le stock est épuisé")}
    aide={
      vendu
        ? traduire("Épuisé, le produit ne peut plus être vendu à la caisse.")
        : traduire("Les produits qui en dépendent ne peuvent plus être commandés à zéro.")
    }
    actif={useValeurs(de, ({ bloquer }) => bloquer)}
    onChange={(bloquer) => de.changer({ bloquer })}
  />
);
