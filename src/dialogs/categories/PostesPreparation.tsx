/*
 * Lists the stations where orders are prepared, with the number of categories that use each one,
 * and lets those in charge add, change or remove the non-standard ones. Adding and editing share
 * one form, told apart by an empty id. Each write passes a function that turns the current list
 * into the new one, so it doesn't depend on the list that was on screen. Categories refer to a
 * station by id, which is why the id survives a rename and why a station still in use can't be
 * removed here.
 */
import { ChefHat, Pencil, Plus, Trash2 } from "lucide-react";
import { useRef, useState } from "react";
import { useStore } from "zustand";
import { LIBELLES_ROLES } from "@/core/access/libellesRoles";
import {
  estPosteStandard,
  identifiantNouveauPoste,
  MAX_POSTES_AJOUTES,
  ROLES_POSTES,
} from "@/core/access/postesPreparation";
import { usePostesCourants } from "@/core/access/usePostesCourants";
import type { PostePreparation } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte, SectionFormulaire } from "@/ui/forms/Saisie";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { ICONES_POSTES, NomPoste } from "@/ui/theme/NomPoste";
import { enregistrerPostesPreparationGestion } from "@/writers/settings/gestionReglages";

/**
 * What the form starts from for a new station. The empty id is the mark of a new one, and it is
 * replaced at the first save.
 */
const NOUVEAU: PostePreparation = { id: "", nom: "", icone: "chicha", roles: ["barman"] };

/** Where orders are prepared. The bar and the kitchen are always there. */
export function PostesPreparation() {
  // `postes` fills the list, while `ajoutes` is what counts against the maximum that disables the
  // add button.
  const { postes, ajoutes } = usePostesCourants();
  const { categories } = useListes("categories");
  // Groups the categories by the station they name, to count them per row.
  const preparees = indexer(categories, "station");
  // Decides whether the add, edit and remove buttons are shown; others get a note saying who may
  // use them.
  const gere = useStore(sessionUtilisateur, ({ utilisateur }) => estResponsable(utilisateur?.role));
  const { lancer, occupe } = useLanceurModification();
  // Holds `NOUVEAU` or the station to edit; undefined means the form is closed.
  const [ouvert, setOuvert] = useState<PostePreparation>();

  // Filters the list given at the time of the write, by id, so changes made to other stations
  // since this render are not undone.
  const retirer = ({ id, nom }: PostePreparation) =>
    lancer(
      () =>
        enregistrerPostesPreparationGestion(
          (actuels) => actuels.filter((poste) => poste.id !== id),
          auteurCourant(),
        ),
      { titre: traduire("Poste retiré"), detail: nom },
    );
  return (
    <SectionFormulaire
      titre={traduire("Postes de préparation")}
      description={traduire(
        "Où partent les articles à l’envoi : chaque poste a son écran, ses bons et ses services. Une catégorie choisit son poste.",
      )}
      actions={
        gere && (
          <Bouton
            icone={Plus}
            disabled={ajoutes.length >= MAX_POSTES_AJOUTES}
            onClick={() => setOuvert(NOUVEAU)}
          >
            {traduire("Nouveau poste¦préparation")}
          </Bouton>
        )
      }
    >
      <ul className="carte divide-y divide-trait">
        {postes.map((poste) => {
          const { id, nom } = poste;
          // A station that no category names has no entry and counts 0. Above 0, removal is
          // disabled, as those categories would point to a station that is gone, and the button's
          // label gives the reason.
          const n = preparees.get(id)?.length ?? 0;
          return (
            <li key={id} className="flex min-h-11 items-center gap-1 pr-2 pl-4">
              <span className="flex min-w-0 flex-1 items-center gap-2 font-medium wrap-anywhere">
                <NomPoste id={id} />
                <span className="text-xs font-normal text-encre-3">
                  {traduirePluriel(n, "{n} catégorie", "{n} catégories")}
                </span>
              </span>
              {gere && !estPosteStandard(id) && (
                <>
                  <BoutonIcone
                    icone={Pencil}
                    libelle={traduire("Modifier le poste {nom}", { nom })}
                    onClick={() => setOuvert(poste)}
                  />
                  <BoutonIcone
                    icone={Trash2}
                    libelle={
                      n
                        ? traduire("{nom} prépare encore des catégories", { nom })
                        : traduire("Retirer le poste {nom}", { nom })
                    }
                    disabled={n > 0 || occupe}
                    onClick={() => void retirer(poste)}
                  />
                </>
              )}
            </li>
          );
        })}
      </ul>
      {!gere && (
        <p className="text-xs text-encre-3">
          {traduire("Seuls le propriétaire et le gérant ajoutent ou retirent un poste.")}
        </p>
      )}
      {ouvert && <FichePoste poste={ouvert} onFermer={() => setOuvert(undefined)} />}
    </SectionFormulaire>
  );
}

/**
 * Turns the icon table into the option list of the picker, once at load; the key becomes the `id`
 * saved as the station's icon.
 */
const ICONES = Object.entries(ICONES_POSTES).map(([id, { libelle, icone }]) => ({ id, libelle, icone }));

function FichePoste({ poste, onFermer }: { poste: PostePreparation; onFermer: () => void }) {
  // Given at the first try, and kept by the next ones.
  const id = useRef(poste.id);
  const formulaire = useFormulaire({
    // The whole station is the starting entry, so fields without an input travel through the save
    // too.
    depart: () => poste,
    verifier: ({ nom }) => ({ nom: !nom.trim() && traduire("Indiquez un nom.") }),
    // The second argument is not needed here; `avant` holds the earlier values that an edit is
    // measured against.
    enregistrer: async (saisi, _, avant) => {
      const nom = saisi.nom.trim();
      await enregistrerPostesPreparationGestion((actuels) => {
        // Assigns when the id is still empty, so an edited station keeps its own. For a new one, a
        // second try after a failure finds the id of the first, even if the name was changed in
        // between, and so updates a station that did get written instead of adding a twin.
        id.current ||= identifiantNouveauPoste(nom, actuels);
        // The order of the spread matters: the trimmed name and the settled id have to override
        // those of the entry, whose id is empty for a new station.
        const voulu = { ...saisi, nom, id: id.current };
        // A known id is updated in its place and the other stations pass through untouched. An
        // unknown id, as for a new station, goes to the end of the list.
        return actuels.some((autre) => autre.id === voulu.id)
          ? actuels.map((autre) => (autre.id === voulu.id ? reporter(avant, voulu)(autre) : autre))
          : [...actuels, voulu];
      }, auteurCourant());
      // Tests `poste.id` and not `id.current`, which is filled by now even for a new station.
      notifier(poste.id ? traduire("Poste modifié") : traduire("Poste ajouté"), { detail: nom });
      onFermer();
    },
  });
  // Ticking a role appends it to a new array and unticking filters it out, so the stored order is
  // that of the ticks. A station without `roles` is read as an empty list, with no box ticked.
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={ChefHat}
      titre={poste.id ? poste.nom : traduire("Nouveau poste¦préparation")}
      onFermer={onFermer}
      action={poste.id ? traduire("Enregistrer") : traduire("Ajouter le poste")}
    >
      <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom du poste¦préparation")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={30}
            autoFocus
            placeholder={traduire("Ex. : Chicha, Grill, Pâtisserie")}
          />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="icone" libelle={traduire("Icône")} groupe>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Icône")}
            options={ICONES}
            valeur={valeur}
            onChoisir={onChange}
            className="grid-cols-2 sm:grid-cols-4"
          />
        )}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="roles"
        libelle={traduire("Qui ouvre son écran")}
        groupe
        aide={traduire(
          "Le propriétaire et le gérant l’ouvrent toujours. Le chichaman, par exemple : un barman avec la fonction « Chichaman ».",
        )}
      >
        {({ valeur: roles = [], onChange }) => (
          <div className="grid grid-cols-2 gap-x-4">
            {ROLES_POSTES.map((role) => (
              <label key={role} className="flex min-h-10 cursor-pointer items-center gap-2.5 text-sm">
                <input
                  type="checkbox"
                  className="case"
                  checked={roles.includes(role)}
                  onChange={({ target }) =>
                    onChange(target.checked ? [...roles, role] : roles.filter((autre) => autre !== role))
                  }
                />
                {LIBELLES_ROLES[role]}
              </label>
            ))}
          </div>
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}
