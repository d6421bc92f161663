/*
 * Edits the rights of the adjustable roles in a single form, whose fields each stand for one role
 * and one right. The tabs only choose which role is shown, so unsaved changes to one role survive
 * a look at another. Components read the draft through `useValeurs` and write to it through
 * `de.changer`; nothing is stored until the form is saved. Saving works on the rights stored at
 * that moment and keeps them as differences from the defaults.
 */
import { RotateCcw } from "lucide-react";
import { useState } from "react";
import { champDroit, droitsEffectifs, ecartsDroits, type NiveauxDroits } from "@/core/access/droits";
import { ecransOuverts } from "@/core/access/ecrans";
import { descriptionRole, libelleRole } from "@/core/access/libellesRoles";
import { STYLES_ROLES } from "@/core/access/roles";
import {
  DROITS_PAR_ROLE,
  DROITS_REGLABLES,
  GROUPES_DROITS,
  ROLES_REGLABLES,
} from "@/core/access/tables/groupesDroits";
import { moduleInclus, rolesDesModules } from "@/core/access/tables/modules";
import type { Role } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Defileur } from "@/ui/blocks/Defileur";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { suivreFleches } from "@/ui/blocks/fleches";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { enregistrerDroitsGestion } from "@/writers/settings/gestionReglages";
import { ChoixNiveau, NIVEAUX_DROIT } from "./ChoixNiveau";

/**
 * The levels without any stored difference, worked out once. Both the reset and the "Par défaut"
 * hints compare with this one object.
 */
const PAR_DEFAUT = droitsEffectifs();

/**
 * Counts the rights of a role that differ from the defaults. A role without an entry counts 0; one
 * with two rights changed counts 2. The same number labels the tab and enables the reset button.
 */
const nombreReglages = (niveaux: NiveauxDroits, role: Role): number =>
  Object.keys(ecartsDroits(niveaux)[role] ?? {}).length;

/** What each role may do, and what asks for a manager's code. */
export function DroitsParRole() {
  const { parametres } = useListes();
  const formulaire = useFormulaire({
    // Without a settings record, `droitsEffectifs` gets `undefined` and the form starts from the
    // defaults, as in `PAR_DEFAUT`.
    depart: () => droitsEffectifs(parametres[0]?.droits),
    suivi: parametres,
    // `reporter` takes the levels before and after editing and returns a function, which is then
    // applied to other levels than the form's own. That is why `avant` is needed here besides
    // `voulus`.
    enregistrer: async (voulus, _, avant) => {
      const changer = reporter(avant, voulus);
      // The writer hands over the stored differences. They are expanded to full levels, changed,
      // then reduced to differences again; skipping the first step would apply the change to an
      // incomplete set of levels.
      await enregistrerDroitsGestion(
        (actuels) => ecartsDroits(changer(droitsEffectifs(actuels))),
        auteurCourant(),
      );
      notifier(traduire("Accès enregistrés"), {
        detail: traduire("Les postes de l’établissement appliquent les nouveaux droits."),
      });
    },
  });
  // The role on screen, not part of the form. It is also the `key` of `DroitsRole`, so a change of
  // tab mounts that card afresh instead of reusing the one of the former role.
  const [choisi, setChoisi] = useState<Role>("caissier");
  return (
    <div className="flex flex-col gap-3">
      <Encart className="max-sm:order-last">
        {`${traduire("Choisissez ce que chaque rôle peut faire. « Code gérant » : l’action est possible, après saisie du code d’un gérant.")} ${traduire("Le propriétaire garde tous les droits. Le menu, l’équipe et la fiche restent réservés au propriétaire et aux gérants.")}`}
      </Encart>
      <ListeRoles de={formulaire} choisi={choisi} onChoisir={setChoisi} />
      <CadreFormulaire de={formulaire} className="flex flex-col gap-3">
        <DroitsRole key={choisi} de={formulaire} role={choisi} />
      </CadreFormulaire>
      <BarreFormulaire de={formulaire} enregistrer={traduire("Enregistrer les accès")} />
    </div>
  );
}

interface Proprietes {
  /**
   * Holds the levels of all the roles together, keyed by `champDroit`.
   */
  de: Formulaire<NiveauxDroits>;
}

interface ProprietesListe extends Proprietes {
  choisi: Role;
  onChoisir: (role: Role) => void;
}

function ListeRoles({ de, choisi, onChoisir }: ProprietesListe) {
  const { utilisateurs } = useListes();
  const { modules } = useReglagesCourants();
  // Selects the whole draft, since each tab shows a count: the numbers follow unsaved edits, not
  // just what is stored.
  const niveaux = useValeurs(de, (valeurs) => valeurs);
  // Roles that belong to none of the establishment's modules get no tab. Their levels stay in the
  // form untouched.
  const presents = new Set(rolesDesModules(modules));
  return (
    <Defileur actif={choisi}>
      <div
        role="tablist"
        aria-label={traduire("Rôles")}
        onKeyDown={(evenement) => suivreFleches(evenement, '[role="tab"]')?.click()}
        className="flex gap-2"
      >
        {ROLES_REGLABLES.filter((role) => presents.has(role)).map((role) => {
          // Deactivated accounts are left out, so a role with three members of whom one is
          // inactive reads 2.
          const membres = utilisateurs.filter((membre) => membre.actif && membre.role === role).length;
          const reglages = nombreReglages(niveaux, role);
          return (
            <button
              key={role}
              type="button"
              role="tab"
              aria-selected={role === choisi}
              tabIndex={role === choisi ? 0 : -1}
              onClick={() => onChoisir(role)}
              className="choix flex shrink-0 items-center gap-2.5 px-3.5 py-2 text-left whitespace-nowrap"
            >
              <span
                aria-hidden="true"
                className={classes("grid size-6 place-items-center rounded-full ring-1", STYLES_ROLES[role])}
              >
                <span className="size-2 rounded-full bg-current" />
              </span>
              <span>
                {libelleRole(role)}
                <span className="block text-xs font-normal text-encre-3">
                  {joindre(
                    traduirePluriel(membres, "{n} membre", "{n} membres"),
                    reglages > 0 && traduirePluriel(reglages, "{n} réglage", "{n} réglages"),
                  )}
                </span>
              </span>
            </button>
          );
        })}
      </div>
    </Defileur>
  );
}

/**
 * Shows the rights of one role, by group, leaving out the groups whose module the establishment
 * does not have. For the manager role `accord` is forced to false, so no right of a manager can be
 * made to ask for a manager's code.
 */
function DroitsRole({ de, role }: Proprietes & { role: Role }) {
  const etablissement = useReglagesCourants();
  const reglages = useValeurs(de, (valeurs) => nombreReglages(valeurs, role));
  // Asks which screens the role would open with the levels of the draft, so the warning appears
  // before saving. It warns only and does not block the save.
  const sansEcran = useValeurs(
    de,
    (valeurs) =>
      !ecransOuverts(
        {
          role,
          // "gerant" counts as held, since the action stays possible with a code; only "non" takes
          // the right away. "admin" is read from the fixed table of the role, not from the form.
          detient: (droit) =>
            droit === "admin" ? !!DROITS_PAR_ROLE[role].admin : valeurs[champDroit(role, droit)] !== "non",
        },
        etablissement,
      ).length,
  );
  // Builds one default per adjustable right of this role and changes only those fields, so the
  // other roles keep their edits. It covers the groups hidden for lack of their module too. The
  // result is a draft like any other and still has to be saved.
  const retablir = () =>
    de.changer(
      Object.fromEntries(
        DROITS_REGLABLES.map((droit) => champDroit(role, droit)).map((champ) => [champ, PAR_DEFAUT[champ]]),
      ),
    );
  return (
    <CadreCarte>
      <EnteteCarte
        titre={libelleRole(role)}
        sousTitre={descriptionRole(role)}
        actions={
          <Bouton icone={RotateCcw} taille="sm" disabled={!reglages} onClick={retablir}>
            {traduire("Droits par défaut")}
          </Bouton>
        }
      />
      <div className="p-4">
        {sansEcran && (
          <Encart ton="danger" role="alert" className="mb-4">
            {traduire(
              "Avec ces réglages, ce rôle n’a accès à aucun écran : ses membres ne pourront rien faire après connexion.",
            )}
          </Encart>
        )}
        {GROUPES_DROITS.filter(({ module }) => moduleInclus(etablissement.modules, module)).map(
          ({ titre, droits }) => (
            <SectionFormulaire key={titre} titre={titre}>
              <div className="flex flex-col gap-2">
                {droits.map(({ id, libelle, accord }) => (
                  <LigneDroit
                    key={id}
                    de={de}
                    champ={champDroit(role, id)}
                    libelle={libelle}
                    accord={accord && role !== "gerant"}
                  />
                ))}
              </div>
            </SectionFormulaire>
          ),
        )}
      </div>
    </CadreCarte>
  );
}

interface ProprietesDroit extends Proprietes {
  /**
   * Made by `champDroit` from a role and a right, so the same right has a separate field for each
   * role.
   */
  champ: string;
  libelle: string;
  /**
   * Whether the "gerant" level is offered on this line.
   */
  accord: boolean;
}

function LigneDroit({ de, champ, libelle, accord }: ProprietesDroit) {
  // A field without a value is shown as "non".
  const niveau = useValeurs(de, (valeurs) => valeurs[champ] ?? "non");
  // Looks up the whole level to get its label. With a default of "gerant" and a choice of "oui",
  // the line adds "Par défaut : Code gérant"; when both are equal, or no default is found, it adds
  // nothing.
  const defaut = NIVEAUX_DROIT.find(({ id }) => id === PAR_DEFAUT[champ]);
  return (
    <div className="flex flex-wrap items-center justify-end gap-x-4 gap-y-1">
      <span className="min-w-0 flex-[1_1_9rem] text-sm">
        {libelle}
        {defaut && niveau !== defaut.id && (
          <span className="block text-xs text-encre-3">
            {traduire("Par défaut : {niveau}", { niveau: defaut.libelle })}
          </span>
        )}
      </span>
      <ChoixNiveau
        libelle={libelle}
        accord={accord}
        valeur={niveau}
        onChange={(choix) => de.changer({ [champ]: choix })}
      />
    </div>
  );
}
