/*
 * Edits the groups of options asked at each order of a product, and the switch that makes the
 * product a menu. The groups are one nested list in the form: a choice hands its new version to
 * its group, the group to the section, and the section replaces the whole list. Groups and choices
 * are found again by id on the way up, so ids must not repeat within a product. The products that
 * a choice may serve are worked out from the product as it was when the form opened.
 */
import { Plus, Trash2 } from "lucide-react";
import type { ChoixOption, GroupeOptions, Produit } from "@/core/data/documents/catalogue";
import { nouvelId } from "@/core/data/ecrireDocument";
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import type { SaisieProduit } from "@/domain/catalogue/produitSaisi";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { Compteur } from "@/ui/forms/Compteur";
import type { Formulaire } from "@/ui/forms/formulaire";
import { Interrupteur, InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieChoix } from "@/ui/forms/SaisieProposee";
import { useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Limits how many choices a customer may take from one group. The number of choices that a group
 * offers isn't limited by it.
 */
const CHOIX_MAX = 10;

/**
 * Keeps the first eight characters of a full id. They only have to differ within one product,
 * where they serve as React keys and to find the entry being edited.
 */
const idCourt = () => nouvelId().slice(0, 8);
const nouveauChoixOption = (nom = ""): ChoixOption => ({ id: idCourt(), nom, supplement: 0 });

/** Groups that many menus have, ready to add. */
const OPTIONS_SUGGEREES: readonly { nom: string; min: number; choix: readonly string[] }[] = [
  {
    nom: traduire("Cuisson"),
    min: 1,
    choix: [traduire("Saignant"), traduire("À point"), traduire("Bien cuit")],
  },
  { nom: traduire("Service"), min: 0, choix: [traduire("Glacée"), traduire("Température ambiante")] },
  {
    nom: traduire("Piment"),
    min: 0,
    choix: [traduire("Sans piment"), traduire("Piment à part"), traduire("Bien pimenté")],
  },
  { nom: traduire("Accompagnement"), min: 1, choix: [""] },
];

/**
 * Without arguments this gives an optional group with one blank choice, of which one may be taken.
 * With a name, 1 and three texts, it is a required group of three choices, each with its own id
 * and no supplement. The map call also passes the index, so a second parameter added to
 * nouveauChoixOption would receive it.
 */
const nouveauGroupe = (nom = "", min = 0, choix: readonly string[] = [""]): GroupeOptions => ({
  id: idCourt(),
  nom,
  min,
  max: 1,
  choix: choix.map(nouveauChoixOption),
});

/** The product that the options belong to, as it was stored. */
type Depart = Pick<SaisieProduit, "_id" | "options">;

/** One list for all the choices of a form. The product can't serve itself; what it serves already stays, though it is hidden. */
const propositionsProduits = memoriser((produits: readonly Produit[], { _id: sien, options }: Depart) => {
  // Taken from the stored options and not from the current ones, so a hidden product that was
  // removed from a choice can still be picked again while the form is open. Choices that serve
  // nothing add undefined to the set, which matches no product. For a new product there is no own
  // id to leave out.
  const servis = new Set(options.flatMap(({ choix }) => choix.map(({ produitId }) => produitId)));
  return produits
    .filter(({ _id, actif, formule }) => servis.has(_id) || (actif && !formule && _id !== sien))
    .map(({ _id, nom }) => ({ id: _id, libelle: nom }));
});

interface Proprietes {
  de: Formulaire<SaisieProduit>;
  /** The house serves meals: it makes menus, and asks how a dish is wanted. */
  menu: boolean;
}

/** What is asked at each order of the product, and whether it is a menu made of what is chosen. */
export function SectionOptions({ de, menu }: Proprietes) {
  const formule = useValeurs(de, (valeurs) => valeurs.formule);
  const changer = (options: readonly GroupeOptions[]) => de.changer({ options });
  // A product that is already a menu keeps its switch even where no meals are served, so that it
  // can be turned off. A suggested group is hidden while a group bears exactly the same name, and
  // comes back when that one is renamed or removed. The rows receive the initial state as their
  // starting product, so typing doesn't change the list of products to serve.
  return (
    <>
      {(menu || formule) && (
        <InterrupteurAide
          titre={traduire("Menu composé")}
          aide={traduire(
            "Le menu n'est pas préparé lui-même : seuls les plats et boissons choisis partent en préparation.",
          )}
          actif={formule}
          // What is made of several dishes isn't weighed.
          onChange={(actif) =>
            de.changer({ formule: actif, ...(actif && { parPoids: false, mesure: undefined }) })
          }
        />
      )}
      <ChampDe
        groupe
        de={de}
        nom="options"
        libelle={traduire("Groupes d’options")}
        aide={
          menu
            ? traduire(
                "« Sert » un produit : il part en préparation à son poste (bar ou cuisine) et retire son propre stock. Le supplément s'ajoute au prix.",
              )
            : traduire("« Sert » un produit : il retire son propre stock. Le supplément s’ajoute au prix.")
        }
      >
        {({ valeur }) => (
          <div className="flex flex-col gap-3">
            {valeur.map((groupe) => (
              <CarteGroupe
                key={groupe.id}
                groupe={groupe}
                depart={de.etat.getInitialState().valeurs}
                onChange={(voulu) => changer(valeur.map((autre) => (autre.id === groupe.id ? voulu : autre)))}
                onRetirer={() => changer(valeur.filter(({ id }) => id !== groupe.id))}
              />
            ))}
            <div className="flex flex-wrap gap-2">
              <Bouton taille="sm" icone={Plus} onClick={() => changer([...valeur, nouveauGroupe()])}>
                {traduire("Groupe d'options")}
              </Bouton>
              {(menu ? OPTIONS_SUGGEREES : [])
                .filter(({ nom }) => !valeur.some((groupe) => groupe.nom === nom))
                .map(({ nom, min, choix }) => (
                  <Bouton
                    key={nom}
                    taille="sm"
                    variante="fantome"
                    onClick={() => changer([...valeur, nouveauGroupe(nom, min, choix)])}
                  >
                    + {nom}
                  </Bouton>
                ))}
            </div>
          </div>
        )}
      </ChampDe>
    </>
  );
}

interface ProprietesGroupe {
  groupe: GroupeOptions;
  depart: Depart;
  onChange: (groupe: GroupeOptions) => void;
  onRetirer: () => void;
}

function CarteGroupe({ groupe, depart, onChange, onRetirer }: ProprietesGroupe) {
  const { nom, min, max, choix } = groupe;
  // Starts from the group of the current render, so changes that belong together must go in one
  // call: a second call would start from the same old group and undo the first.
  const changer = (changement: Partial<GroupeOptions>) => onChange({ ...groupe, ...changement });
  // Allowing several choices sets the maximum between 2 and 3: one choice gives 2, five give 3,
  // and the counter can then raise it. Removing a choice lowers the maximum with it: from three
  // choices with a maximum of 3 it becomes 2, and from two with a maximum of 2 it becomes 1, which
  // turns the switch off. A maximum above the number of choices is allowed but flagged, since the
  // missing ones may still be added.
  return (
    <div className="flex flex-col gap-3 rounded-xl border border-trait p-3">
      <div className="flex gap-2">
        <SaisieTexte
          aria-label={traduire("Nom du groupe d'options")}
          placeholder={traduire("Nom du groupe (ex. : Cuisson)")}
          valeur={nom}
          onChange={(saisi) => changer({ nom: saisi })}
          maxLength={40}
          className="min-w-0 flex-1 font-medium"
        />
        <BoutonIcone
          icone={Trash2}
          libelle={traduire("Retirer le groupe {nom}", { nom })}
          onClick={onRetirer}
        />
      </div>
      <div className="flex flex-wrap items-center gap-x-6 gap-y-3 text-petit">
        <Bascule
          libelle={traduire("Obligatoire")}
          actif={min > 0}
          onChange={(actif) => changer({ min: actif ? 1 : 0 })}
        />
        <Bascule
          libelle={traduire("Plusieurs choix")}
          actif={max > 1}
          onChange={(actif) => changer({ max: actif ? Math.min(3, Math.max(2, choix.length)) : 1 })}
        />
        {max > 1 && (
          <span className="flex items-center gap-1">
            {traduire("jusqu'à")}
            <Compteur
              valeur={max}
              onChange={(voulu) => changer({ max: voulu })}
              min={2}
              max={CHOIX_MAX}
              moins={traduire("Un choix de moins")}
              plus={traduire("Un choix de plus")}
            />
          </span>
        )}
      </div>
      {choix.map((un) => (
        <LigneChoix
          key={un.id}
          choix={un}
          depart={depart}
          seul={choix.length === 1}
          onChange={(voulu) => changer({ choix: choix.map((autre) => (autre.id === un.id ? voulu : autre)) })}
          onRetirer={() =>
            changer({
              choix: choix.filter(({ id }) => id !== un.id),
              max: Math.max(1, Math.min(max, choix.length - 1)),
            })
          }
        />
      ))}
      <div className="flex flex-wrap items-center gap-3">
        <Bouton
          taille="sm"
          variante="fantome"
          icone={Plus}
          onClick={() => changer({ choix: [...choix, nouveauChoixOption()] })}
        >
          {traduire("Ajouter un choix")}
        </Bouton>
        {max > choix.length && (
          <span role="status" className="text-petit text-alerte">
            {traduire("Le maximum dépasse le nombre de choix.")}
          </span>
        )}
      </div>
    </div>
  );
}

/**
 * The label is given to the switch and also written beside it; the state and the handler are
 * passed on as they are.
 */
const Bascule = ({
  libelle,
  ...reste
}: {
  libelle: string;
  actif: boolean;
  onChange: (actif: boolean) => void;
}) => (
  <span className="flex items-center gap-2.5">
    <Interrupteur libelle={libelle} {...reste} />
    {libelle}
  </span>
);

interface ProprietesChoix {
  choix: ChoixOption;
  depart: Depart;
  seul: boolean;
  onChange: (choix: ChoixOption) => void;
  onRetirer: () => void;
}

function LigneChoix({ choix, depart, seul, onChange, onRetirer }: ProprietesChoix) {
  const { produits } = useListes();
  // Each row passes the same catalogue and the same starting product, so a single memoised list
  // can serve them all.
  const propositions = propositionsProduits(produits, depart);
  const { nom, supplement } = choix;
  // Choosing a product fills in the name only when it is blank, spaces included; a name already
  // typed stays. Picking Jus for an unnamed choice names it Jus, while a choice called Boisson
  // keeps its name and only gets the product. An empty id removes the link by storing undefined,
  // and the name is left as it was.
  const servir = (id: string) => {
    const servi = propositions.find((proposition) => proposition.id === id);
    onChange({ ...choix, produitId: id || undefined, nom: nom.trim() ? nom : (servi?.libelle ?? nom) });
  };
  // The last choice of a group can't be removed, so a group edited here keeps at least one; to get
  // rid of it, the whole group has to go.
  return (
    <div className="flex flex-wrap gap-2 rounded-lg bg-surface-2 p-2">
      <SaisieTexte
        aria-label={traduire("Nom du choix")}
        placeholder={traduire("Choix")}
        valeur={nom}
        onChange={(saisi) => onChange({ ...choix, nom: saisi })}
        maxLength={40}
        className="min-w-0 grow basis-36"
      />
      <span className="min-w-0 grow basis-44">
        <SaisieChoix
          aria-label={traduire("Produit servi")}
          placeholder={traduire("Aucun produit servi")}
          propositions={propositions}
          valeur={choix.produitId ?? ""}
          onChange={servir}
        />
      </span>
      <span className="flex grow basis-32 gap-2">
        <SaisieSomme
          aria-label={traduire("Supplément")}
          placeholder="+0"
          valeur={supplement}
          onChange={(montant) => onChange({ ...choix, supplement: montant })}
          className="min-w-0 flex-1"
        />
        <BoutonIcone
          icone={Trash2}
          libelle={nom.trim() ? traduire("Retirer {nom}", { nom }) : traduire("Retirer le choix")}
          disabled={seul}
          onClick={onRetirer}
        />
      </span>
    </div>
  );
}
