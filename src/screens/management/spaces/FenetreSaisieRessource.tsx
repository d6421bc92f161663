/*
 * Opens a side panel that creates or edits a person, a workstation or a hall. The genre in the
 * form drives the rest: it picks the wording from MOTS, the fields shown and, through ficheSaisie,
 * the fields written. Opening values come from the current list when the resource exists there.
 * Saving writes the new record along with the earlier one, announces the name returned and closes
 * the panel.
 */
import { CalendarDays } from "lucide-react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { texteDepuis } from "@/core/settings/formats";
import { changementDe } from "@/core/settings/valeursDatees";
import { arrondiDemi, refusNomRessource } from "@/domain/bookings/ressources";
import type { FicheRessource } from "@/domain/catalogue/gestion/lieux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerRessourceGestion } from "@/writers/catalogue/gestionCatalogue";

/**
 * Also limits the room and game windows, which import it for room names, room categories, game
 * names and game families. Changing it here changes them all.
 */
export const LONGUEUR_NOM = 40;
const CAPACITE_MAX = 99_999;

/**
 * Narrower than the kinds a resource can have: the game window writes "jeu", for instance. This
 * panel must be opened with one of these three, because the casts to Genre check nothing at run
 * time and MOTS has no wording for another.
 */
type Genre = "personne" | "poste" | "salle";

/**
 * Wording common to personne and poste, which both belong to the agenda. The spread comes first in
 * each entry, so an entry can override a text.
 */
const agenda = {
  modifier: traduire("Modifier"),
  visible: traduire("Visible dans l’agenda"),
  aideVisible: traduire("Masquée : plus proposée pour les nouveaux rendez-vous."),
  ajoutee: traduire("Ajouté à l’agenda"),
  modifiee: traduire("Agenda modifié"),
};

/**
 * The satisfies clause makes the compiler demand an entry for each Genre while keeping the exact
 * keys. A hall has no help text, but aideVisible is still listed so that mots.aideVisible can be
 * read whatever the genre.
 */
const MOTS = {
  personne: { ...agenda, nouvelle: traduire("Nouvelle personne"), exemple: traduire("Ex. : Sandrine") },
  poste: {
    ...agenda,
    nouvelle: traduire("Nouveau poste"),
    exemple: traduire("Ex. : Cabine 1, Fauteuil pédicure"),
  },
  salle: {
    nouvelle: traduire("Nouvelle salle"),
    modifier: traduire("Modifier la salle"),
    exemple: traduire("Ex. : Grande salle, Jardin"),
    visible: traduire("Proposée pour les événements"),
    aideVisible: undefined,
    ajoutee: traduire("Salle ajoutée"),
    modifiee: traduire("Salle modifiée"),
  },
} as const satisfies Record<Genre, object>;

/** What the window opens on: a resource, or only the kind of a new one. */
export type RessourceOuverte = Pick<Ressource, "genre"> & { _id?: string };

/**
 * Holds the fields of all three kinds at once. Those that do not suit the current genre may stay
 * filled in; ficheSaisie leaves them out of the record.
 */
interface RessourceSaisie {
  nom: string;
  genre: Genre;
  prestations?: number;
  produits?: number;
  capacite?: number;
  actif: boolean;
}

/**
 * Used for the new and the earlier values alike, so both records are trimmed and rounded in the
 * same way before they reach the writer.
 */
function ficheSaisie(
  { nom, genre, prestations = 0, produits = 0, capacite, actif }: RessourceSaisie,
  _id: string | undefined,
): FicheRessource {
  // An empty rate counts as 0, through the defaults in the parameters.
  const commission = { prestations: arrondiDemi(prestations), produits: arrondiDemi(produits) };
  // Each conditional spread adds its field only where it applies: actif for an existing resource,
  // commission for a person, capacite for a hall. An emptied capacity is sent as an explicit null,
  // while a capacity of 0 stays 0.
  return {
    _id,
    nom: nom.trim(),
    genre,
    ...(_id && { actif }),
    ...(genre === "personne" && { commission }),
    ...(genre === "salle" && { capacite: capacite ?? null }),
  };
}

interface Proprietes {
  ouverte: RessourceOuverte;
  onFermer: () => void;
}

/** Whom or what clients book: somebody, a cabin, a hall. */
export function FenetreSaisieRessource({ ouverte, onFermer }: Proprietes) {
  const { _id } = ouverte;
  const { ressources } = useListes();
  const actuelle = indexerParId(ressources).get(_id ?? "");
  const formulaire = useFormulaire<RessourceSaisie>({
    depart: () => ({
      nom: actuelle?.nom ?? "",
      genre: ouverte.genre as Genre,
      prestations: actuelle?.commission?.prestations,
      produits: actuelle?.commission?.produits,
      capacite: actuelle?.capacite,
      actif: actuelle?.actif ?? true,
    }),
    suivi: actuelle,
    // Only the name is checked here. A new resource is checked under the id that fichesSaisies
    // gives for this form's key, since it has no _id of its own yet.
    verifier: ({ nom }, cle) => ({
      nom: refusNomRessource(ressources, { _id: _id ?? fichesSaisies(cle).id("ressources"), nom }),
    }),
    enregistrer: async (saisie, cle, avant) => {
      const { nom, genre } = await fichesSaisies(cle).ecrire(
        "ressources",
        ficheSaisie(saisie, _id),
        enregistrerRessourceGestion,
        { avant: ficheSaisie(avant, _id) },
      );
      // The wording follows the genre of the record returned by the write.
      const mots = MOTS[genre as Genre];
      notifier(_id ? mots.modifiee : mots.ajoutee, { detail: nom });
      onFermer();
    },
  });
  // Read live because the kind of a new resource can still change. Going from personne to poste
  // swaps the title and the example and hides the rates.
  const genre = useValeurs(formulaire, (valeurs) => valeurs.genre);
  const actif = useValeurs(formulaire, (valeurs) => valeurs.actif);
  const mots = MOTS[genre];
  // A plain function called while rendering, not a component, so both rate fields share the form
  // and the current record directly. The help text is extended with what changementDe finds for
  // this rate; a resource without a commission passes an empty object instead.
  const taux = (nom: "prestations" | "produits", libelle: string, aide: string) => (
    <ChampDe
      de={formulaire}
      nom={nom}
      libelle={libelle}
      aide={aide + texteDepuis(changementDe(actuelle?.commission ?? {}, nom))}
    >
      {({ valeur, onChange }) => (
        <SaisieDecimale
          valeur={valeur}
          onChange={onChange}
          decimales={2}
          max={100}
          suffixe="%"
          placeholder="0"
        />
      )}
    </ChampDe>
  );
  // The kind can be chosen only for a new person or workstation; a hall stays a hall, and an
  // existing resource keeps its genre. The footer lies outside CadreFormulaire, so both need the
  // same form in de.
  return (
    <Fenetre
      forme="panneau"
      titre={_id ? mots.modifier : mots.nouvelle}
      icone={CalendarDays}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        {!_id && genre !== "salle" && (
          <GroupeChoix
            libelle={traduire("Genre")}
            options={[
              { id: "personne", libelle: traduire("Personne") },
              { id: "poste", libelle: traduire("Poste¦agenda") },
            ]}
            valeur={genre}
            onChoisir={(choisi) => formulaire.changer({ genre: choisi as Genre })}
          />
        )}
        <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom")}>
          {(champ) => (
            <SaisieTexte {...champ} autoFocus maxLength={LONGUEUR_NOM} placeholder={mots.exemple} />
          )}
        </ChampDe>
        {genre === "personne" && (
          <div className="grid gap-4 sm:grid-cols-2">
            {taux(
              "prestations",
              traduire("Commission sur ses prestations"),
              traduire("En %, du montant payé."),
            )}
            {taux(
              "produits",
              traduire("Commission sur les produits"),
              traduire("Vendus avec ses prestations."),
            )}
          </div>
        )}
        {genre === "salle" && (
          <ChampDe
            de={formulaire}
            nom="capacite"
            libelle={traduire("Capacité")}
            aide={traduire("Nombre de places assises.")}
          >
            {(champ) => <SaisieDecimale {...champ} decimales={0} max={CAPACITE_MAX} />}
          </ChampDe>
        )}
        {_id && (
          <InterrupteurAide
            titre={mots.visible}
            aide={mots.aideVisible}
            actif={actif}
            onChange={(choix) => formulaire.changer({ actif: choix })}
          />
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}
