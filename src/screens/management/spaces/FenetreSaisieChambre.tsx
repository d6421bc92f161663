/*
 * Opens a side panel that edits one room, or creates either a single room or a numbered series at
 * the same prices. One form holds everything, and the parts below (identity, passages, service
 * state) read and change that same form through the de prop. An _id marks an existing room: it
 * hides the series switch, shows the service fields and changes the titles and notices. Saving
 * goes through enregistrerChambres, which returns the names shown in the notice, and then the
 * panel closes.
 */
import { BedDouble } from "lucide-react";
import { useMemo } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import {
  autresDeCategorie,
  type ChambreSaisie,
  chambreSaisie,
  nomsChambres,
  refusChambre,
} from "@/domain/bookings/chambres";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerChambres } from "@/writers/bookings/enregistrerChambres";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { LONGUEUR_NOM } from "./FenetreSaisieRessource";
import { SaisiePassages } from "./SaisiePassages";

const LONGUEUR_RAISON = 80;
/**
 * Limits the last number of a series. Its field drops every non-digit first and cuts afterwards,
 * so "1234567" becomes "12345" and "n° 110" becomes "110".
 */
const CHIFFRES_NUMERO = 5;
const PERSONNES_MAX = 99;
/**
 * The row a form starts with when passages are switched on. This same object goes into each such
 * form, so an edit must replace it and never change it in place.
 */
const PREMIER_PASSAGE = { heures: 3, prix: 0 };

interface Proprietes {
  /** A room, or what a new one starts from. */
  chambre: Partial<Ressource>;
  /**
   * Called after a successful save as well as when the window itself is closed.
   */
  onFermer: () => void;
}

export function FenetreSaisieChambre({ chambre, onFermer }: Proprietes) {
  const { _id } = chambre;
  const { ressources } = useListes();
  const actuelle = indexerParId(ressources).get(_id ?? "");
  const formulaire = useFormulaire({
    // The record from the current list wins over the prop. When the list has none, as for a new
    // room, the fields given in chambre are the starting values.
    depart: () => chambreSaisie(actuelle ?? chambre),
    suivi: actuelle,
    // refusChambre gets the room's own _id, and a way to ask whether a name was already tried
    // under this form's key.
    verifier: (saisie, cle) =>
      refusChambre(saisie, ressources, { _id, tentee: (nom) => fichesSaisies(cle).tentee(nom) }),
    // A rejected write stops here: neither the notice nor onFermer runs, so the entry is not lost
    // by closing.
    enregistrer: async (saisie, cle, avant) => {
      // The earlier values go along only for an existing room; a creation passes undefined in
      // their place.
      const noms = await enregistrerChambres(saisie, _id ? { _id, avant } : undefined, fichesSaisies(cle));
      const titre = _id
        ? traduire("Chambre modifiée")
        : traduirePluriel(noms.length, "{n} chambre ajoutée", "{n} chambres ajoutées");
      // A series is announced by its ends: 101, 102 and 103 read "101 → 103". A single room shows
      // its name alone.
      notifier(titre, { detail: noms.length > 1 ? `${noms[0]} → ${noms.at(-1)}` : noms[0] });
      onFermer();
    },
  });
  const serie = useValeurs(formulaire, (saisie) => saisie.serie);
  // Counts the names the current entry would create. With ten, the button of a series reads "Créer
  // 10 chambres"; while the count is 0 it falls back to "Enregistrer".
  const nombre = useValeurs(formulaire, (saisie) => nomsChambres(saisie).length);
  // Taken from the form, so the title of an existing room follows the name while it is being
  // typed.
  const nom = useValeurs(formulaire, (saisie) => saisie.nom);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={_id ? traduire("Chambre {nom}", { nom }) : traduire("Nouvelle chambre")}
      icone={BedDouble}
      onFermer={onFermer}
      action={
        serie && nombre > 0
          ? traduirePluriel(nombre, "Créer {n} chambre", "Créer {n} chambres")
          : traduire("Enregistrer")
      }
    >
      <Identite de={formulaire} nouvelle={!_id} />
      <div className="deux-champs">
        <ChampDe de={formulaire} nom="nuit" libelle={traduire("Prix de la nuit")}>
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="capacite" libelle={traduire("Personnes")}>
          {(champ) => <SaisieDecimale {...champ} decimales={0} max={PERSONNES_MAX} placeholder="2" />}
        </ChampDe>
      </div>
      <Passages de={formulaire} id={_id} />
      <div className="deux-champs">
        <ChampDe
          de={formulaire}
          nom="semaine"
          libelle={traduire("Prix de la semaine")}
          aide={traduire("Facultatif : séjours longs, meublés.")}
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="mois" libelle={traduire("Prix du mois")} aide={traduire("Facultatif.")}>
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
      </div>
      {_id && <EnService de={formulaire} />}
    </FenetreFormulaire>
  );
}

interface ProprietesPartie {
  de: Formulaire<ChambreSaisie>;
}

/** Number and category of a room, or the bounds of a series. */
function Identite({ de, nouvelle }: ProprietesPartie & { nouvelle: boolean }) {
  // In a series the name field becomes the lower bound, "Du numéro", and the upper bound jusqua
  // appears beside it. Both modes write to the same nom, so what was typed survives the switch.
  const serie = useValeurs(de, (saisie) => saisie.serie);
  // Built once and placed in one of two spots: beside the name for a single room, or below the
  // switch for a series, where the upper bound takes its place.
  const categorie = <ChampCategorie de={de} />;
  return (
    <>
      <div className="deux-champs items-start">
        <ChampDe de={de} nom="nom" libelle={serie ? traduire("Du numéro") : traduire("Numéro ou nom")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoFocus
              maxLength={LONGUEUR_NOM}
              placeholder={traduire("Ex. : 101, Suite Wouri")}
            />
          )}
        </ChampDe>
        {serie ? (
          <ChampDe de={de} nom="jusqua" libelle={traduire("Au numéro")}>
            {({ valeur, onChange }) => (
              <SaisieTexte
                valeur={valeur}
                onChange={(texte) => onChange(texte.replace(/\D/g, "").slice(0, CHIFFRES_NUMERO))}
                inputMode="numeric"
                placeholder="110"
                className="chiffres"
              />
            )}
          </ChampDe>
        ) : (
          categorie
        )}
      </div>
      {nouvelle && (
        <InterrupteurAide
          titre={traduire("Plusieurs chambres")}
          aide={traduire("Une série numérotée (101 à 110) aux mêmes tarifs.")}
          actif={serie}
          onChange={(choix) => de.changer({ serie: choix })}
        />
      )}
      {serie && categorie}
    </>
  );
}

function ChampCategorie({ de }: ProprietesPartie) {
  const { ressources } = useListes();
  // The suggestions are the categories already in use. The flatMap drops resources with a missing
  // or empty category and the Set drops exact repeats, in order of first appearance: Suite, none,
  // Standard, Suite gives Suite, Standard. Spellings that differ in case stay apart.
  const categories = useMemo(
    () =>
      [...new Set(ressources.flatMap(({ typeChambre }) => typeChambre || []))].map((libelle) => ({
        id: libelle,
        libelle,
      })),
    [ressources],
  );
  return (
    <ChampDe de={de} nom="typeChambre" libelle={traduire("Catégorie")}>
      {({ valeur, onChange }) => (
        <SaisieProposee
          valeur={valeur}
          onChange={(categorie) => onChange(categorie)}
          propositions={categories}
          maxLength={LONGUEUR_NOM}
          placeholder={traduire("Ex. : Standard, Climatisée, Suite")}
        />
      )}
    </ChampDe>
  );
}

function Passages({ de, id }: ProprietesPartie & { id: string | undefined }) {
  const { ressources } = useListes();
  const typeChambre = useValeurs(de, (saisie) => saisie.typeChambre);
  // Being on or off is not stored anywhere: a list with at least one row means on. Switching off
  // empties the list, so the prices typed are gone from the form, and switching on again starts
  // from PREMIER_PASSAGE.
  const avecPassages = useValeurs(de, ({ passages }) => passages.length > 0);
  const memes = useValeurs(de, ({ memesPassages }) => memesPassages);
  // Recounted as the category is typed. The switch that shares the passages with the category
  // shows only while this is above 0 and the room has passages.
  const autres = autresDeCategorie(ressources, { _id: id, typeChambre }).length;
  return (
    <>
      <InterrupteurAide
        titre={traduire("Passages")}
        aide={traduire("De 1 à 12 heures, sans nuitée : chaque durée a son prix.")}
        actif={avecPassages}
        onChange={(actif) => de.changer({ passages: actif ? [PREMIER_PASSAGE] : [] })}
      />
      {avecPassages && (
        <ChampDe groupe de={de} nom="passages" libelle={traduire("Prix des passages")}>
          {(champ) => <SaisiePassages {...champ} />}
        </ChampDe>
      )}
      {avecPassages && autres > 0 && (
        <InterrupteurAide
          titre={traduire("Mêmes passages pour la catégorie")}
          aide={traduirePluriel(
            autres,
            "Mêmes passages pour l’autre chambre « {categorie} »",
            "Mêmes passages pour les {n} autres chambres « {categorie} »",
            { categorie: typeChambre.trim() },
          )}
          actif={memes}
          onChange={(memesPassages) => de.changer({ memesPassages })}
        />
      )}
    </>
  );
}

/**
 * The reason in horsService and the actif switch are independent in the form: typing a reason does
 * not flip the switch, and the switch leaves the reason in place.
 */
function EnService({ de }: ProprietesPartie) {
  const actif = useValeurs(de, (saisie) => saisie.actif);
  return (
    <>
      <ChampDe
        de={de}
        nom="horsService"
        libelle={traduire("Hors service")}
        aide={traduire("Une raison (travaux, panne) : la chambre ne se loue plus ; vide, elle revient.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={LONGUEUR_RAISON}
            placeholder={traduire("Ex. : climatiseur en panne")}
          />
        )}
      </ChampDe>
      <InterrupteurAide
        titre={traduire("Proposée à la location")}
        actif={actif}
        onChange={(choix) => de.changer({ actif: choix })}
      />
    </>
  );
}
