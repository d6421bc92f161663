/*
 * Lists the preparation stations with the number of categories that each one prepares, and lets a
 * manager add, edit or remove those that are not standard. The station being edited sits in the
 * state of the list: setting it opens the form window, clearing it closes the window. Saving and
 * removing both hand enregistrerStationsPreparationGestion a function from the current list to the
 * new one, so the change applies to the list received there and not to the one on screen. A new
 * station gets its id only while it is being saved.
 */
import { ChefHat, Pencil, Plus, Trash2 } from "lucide-react";
import { useRef, useState } from "react";
import { libelleRole } from "@/core/access/libellesRoles";
import { useRole } from "@/core/access/session";
import {
  estStationStandard,
  identifiantNouvelleStation,
  MAX_STATIONS_AJOUTEES,
  ROLES_STATIONS,
} from "@/core/access/stationsPreparation";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { StationPreparation } from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { ICONES_STATIONS, NomStation } from "@/ui/theme/NomStation";
import { enregistrerStationsPreparationGestion } from "@/writers/settings/gestionReglages";

/**
 * Starting values of the form for a station to add. The window treats a station whose id is falsy
 * as new, and picks its title, button and notice by that.
 */
const NOUVEAU: StationPreparation = { id: "", nom: "", icone: "chicha", roles: ["barman"] };

/** Where orders are prepared. The bar and the kitchen are always there. */
export function StationsPreparation() {
  // The rows come from stations, but only ajoutes counts against MAX_STATIONS_AJOUTEES. Once that
  // limit is reached, the button for a new station is disabled.
  const { stations, ajoutes } = useStationsCourantes();
  const { categories } = useListes();
  // Categories grouped by the station they name, so that each row can count its own without going
  // through the whole list again.
  const preparees = indexer(categories, "station");
  // Without this right the list can still be read, but the buttons are not rendered and a sentence
  // below tells who may change it.
  const gere = estResponsable(useRole());
  const { lancer, occupe } = useLanceurModification();
  // Station shown in the window: undefined while it is closed, NOUVEAU to add one, or the station
  // of a row to edit it.
  const [ouvert, setOuvert] = useState<StationPreparation>();

  // Filters by id inside the function, so a station added elsewhere since the last render is kept.
  // An id that is already gone changes nothing in the list.
  const retirer = ({ id, nom }: StationPreparation) =>
    lancer(
      () =>
        enregistrerStationsPreparationGestion(
          (actuels) => actuels.filter((station) => station.id !== id),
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
            disabled={ajoutes.length >= MAX_STATIONS_AJOUTEES}
            onClick={() => setOuvert(NOUVEAU)}
          >
            {traduire("Nouveau poste¦préparation")}
          </Bouton>
        )
      }
    >
      <ul className="carte divide-y divide-trait">
        {stations.map((station) => {
          const { id, nom } = station;
          // A station that no category names has no entry, hence the 0. Above 0 the button to
          // remove it is disabled and its label says why, so that no category is left naming a
          // station that is gone: with 2 categories it stays disabled, with 0 it works unless a
          // change is under way.
          const n = preparees.get(id)?.length ?? 0;
          return (
            <li key={id} className="flex min-h-11 items-center gap-1 pr-2 pl-4">
              <span className="flex min-w-0 flex-1 items-center gap-2 font-medium wrap-anywhere">
                <NomStation id={id} />
                <span className="text-xs font-normal text-encre-3">
                  {traduirePluriel(n, "{n} catégorie", "{n} catégories")}
                </span>
              </span>
              {gere && !estStationStandard(id) && (
                <>
                  <BoutonIcone
                    icone={Pencil}
                    libelle={traduire("Modifier le poste {nom}", { nom })}
                    onClick={() => setOuvert(station)}
                  />
                  <BoutonIcone
                    icone={Trash2}
                    libelle={
                      n
                        ? traduire("{nom} prépare encore des catégories", { nom })
                        : traduire("Retirer le poste {nom}", { nom })
                    }
                    disabled={n > 0 || occupe}
                    onClick={() => void retirer(station)}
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
      {ouvert && <FenetreSaisieStation station={ouvert} onFermer={() => setOuvert(undefined)} />}
    </SectionFormulaire>
  );
}

/**
 * Turns the record of icons into the array of options that GroupeChoix takes. The key of each icon
 * becomes the id of its option.
 */
const ICONES = Object.entries(ICONES_STATIONS).map(([id, { libelle, icone }]) => ({ id, libelle, icone }));

/**
 * Form window for one station, to add it or to edit it. The list mounts it only while a station is
 * open, so the ref and the form start afresh at each opening.
 */
function FenetreSaisieStation({ station, onFermer }: { station: StationPreparation; onFermer: () => void }) {
  // Given at the first try, and kept by the next ones.
  const id = useRef(station.id);
  const formulaire = useFormulaire({
    depart: () => station,
    // Only the name is checked by this form: one made of spaces is refused, while the icon and the
    // roles pass as they are.
    verifier: ({ nom }) => ({ nom: !nom.trim() && traduire("Indiquez un nom.") }),
    enregistrer: async (saisi, _, avant) => {
      const nom = saisi.nom.trim();
      await enregistrerStationsPreparationGestion((actuels) => {
        // The id is worked out from the name and the current list, so it can only be set here.
        // Keeping it in the ref matters after a failure: if the first try was stored after all,
        // the next one finds its own station and updates it instead of adding a second.
        id.current ||= identifiantNouvelleStation(nom, actuels);
        // The trimmed name and the settled id replace those of the form; the icon and the roles go
        // as they were chosen.
        const voulu = { ...saisi, nom, id: id.current };
        // A known id is updated in place, which keeps the order; an unknown one goes at the end.
        // From A and B, saving B gives A, B and saving a new C gives A, B, C. A station that was
        // removed while its window was open is therefore added again. The stored station goes
        // through reporter with the values before and after the edit, and is not simply replaced
        // by voulu.
        return actuels.some((autre) => autre.id === voulu.id)
          ? actuels.map((autre) => (autre.id === voulu.id ? reporter(avant, voulu)(autre) : autre))
          : [...actuels, voulu];
      }, auteurCourant());
      // Tests the prop and not the ref, which by now holds an id for a new station too.
      notifier(station.id ? traduire("Poste modifié") : traduire("Poste ajouté"), { detail: nom });
      // Reached only when the write has not thrown, so a failure does not close the window from
      // here.
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={ChefHat}
      titre={station.id ? station.nom : traduire("Nouveau poste¦préparation")}
      onFermer={onFermer}
      action={station.id ? traduire("Enregistrer") : traduire("Ajouter le poste")}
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
            {ROLES_STATIONS.map((role) => (
              <label key={role} className="flex min-h-10 cursor-pointer items-center gap-2.5 text-sm">
                <input
                  type="checkbox"
                  className="case"
                  checked={roles.includes(role)}
                  onChange={({ target }) =>
                    onChange(target.checked ? [...roles, role] : roles.filter((autre) => autre !== role))
                  }
                />
                {libelleRole(role)}
              </label>
            ))}
          </div>
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}
