/*
 * Shows the dialog that records cash put into or taken out of an open till outside of sales. The
 * amount, nature, category and employee are held in local state here, while the reason and the
 * approver come back from the wrapping `DialogueMotifCodeGerant`. That dialog is given `refus` to
 * check the entry and `onValide` to write the movement, and the written document then goes to the
 * caller through `onEnregistre`. The caller fixes the direction, which in turn settles the natures
 * on offer.
 */
import { ArrowDownToLine, ArrowUpFromLine } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import type { Niveau } from "@/core/access/tables/groupesDroits";
import type { MouvementCaisse, NatureCaisse } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { DialogueMotifCodeGerant } from "@/dialogs/approval/DialogueMotifCodeGerant";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { employeActif } from "@/domain/staff/employes";
import {
  type BilanSession,
  LIBELLES_NATURES_CAISSE,
  NATURES_MOUVEMENT_CAISSE,
  verifierMouvementCaisse,
} from "@/domain/till/bilanSession";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { mouvementCaisse } from "@/writers/sales/caisse";

/**
 * Reasons offered as shortcuts for each nature. The record is partial on purpose: a nature with no
 * entry, such as "autre", falls back to an empty list in the dialog, so a new nature can be added
 * without touching this table.
 */
const MOTIFS_RAPIDES_CAISSE: Readonly<Partial<Record<NatureCaisse, readonly string[]>>> = {
  appoint: [traduire("Monnaie rapportée de la banque"), traduire("Complément du fond de caisse")],
  apport: [traduire("Apport du propriétaire")],
  achat: [traduire("Glace"), traduire("Citrons et condiments"), traduire("Courses au marché")],
  depense: [traduire("Transport"), traduire("Gaz"), traduire("Crédit d’électricité")],
  avance: [traduire("Avance sur salaire")],
  depot: [traduire("Remise au coffre"), traduire("Dépôt en banque")],
};

interface Proprietes {
  sens: MouvementCaisse["sens"];
  bilan: BilanSession;
  /**
   * Only the level "gerant" makes the dialog ask for a manager's PIN.
   */
  droit: Niveau;
  onFermer: () => void;
  onEnregistre: (mouvement: MouvementCaisse) => void;
}

/** Cash that comes into the drawer or leaves it without a sale. */
export function MouvementEspeces({ sens, bilan, droit, onFermer, onEnregistre }: Proprietes) {
  const utilisateurId = useStore(sessionUtilisateur, (session) => session.utilisateur?._id ?? "");
  const { categories = [] } = useReglagesCourants().tresorerie;
  const natures = NATURES_MOUVEMENT_CAISSE[sens];
  // Drawn once by the lazy initialiser and kept for the life of the dialog. Renders and repeated
  // submissions therefore all pass the same id to `mouvementCaisse`; drawing it inside `onValide`
  // would give each attempt a new one.
  const [id] = useState(() => `mouvement_caisse:${nouvelId()}`);
  // Kept as the text typed and converted with `Number` at the check and at the write. An untouched
  // field converts to 0.
  const [montant, setMontant] = useState("");
  // The first nature of the direction is preselected, so a nature is set even if the user never
  // touches the choice.
  const [nature, setNature] = useState<NatureCaisse>(natures[0] ?? "autre");
  const [categorie, setCategorie] = useState<string>();
  const [employeId, setEmployeId] = useState<string>();
  const fiches = useStore(donneesLocales, fichesEmployes);

  const aujourdhui = jourLocal(maintenantServeur());
  // Staff are listed for a salary advance only, limited to those active today by the server's
  // clock and sorted by name. For any other nature the list is empty, which also hides the
  // employee choice.
  const employes =
    nature === "avance"
      ? [...fiches.values()]
          .filter((fiche) => employeActif(fiche, aujourdhui))
          .sort((a, b) => comparerTextes(a.nom, b.nom))
      : [];
  // Looked up in the filtered list instead of trusting `employeId` alone. If someone is picked for
  // an advance and the nature then changes to "achat", the state keeps the id but `employe`
  // becomes undefined, so no employee is written and the quick reasons follow the new nature.
  // Going back to "avance" brings the pick back.
  const employe = employes.find((fiche) => fiche.id === employeId);
  const entree = sens === "entree";

  // Gives the message that blocks the entry, or undefined when it may go through. The amount is
  // checked against the cash expected in the drawer, `bilan.attendues`, not against a physical
  // count.
  const refus = () => {
    const motif = verifierMouvementCaisse(sens, Number(montant), bilan.attendues);
    if (motif === "montant") return traduire("Indiquez le montant.");
    if (motif === "trop") return traduire("Montant trop élevé : vérifiez la saisie.");
    if (motif === "tiroir") return refusTiroir(bilan);
  };

  return (
    <DialogueMotifCodeGerant
      titre={entree ? traduire("Entrée d'espèces") : traduire("Sortie d'espèces")}
      icone={entree ? ArrowDownToLine : ArrowUpFromLine}
      besoinPinGerant={droit === "gerant"}
      utilisateurId={utilisateurId}
      motifsRapides={
        employe
          ? [traduire("Avance sur salaire · {nom}", { nom: employe.nom })]
          : (MOTIFS_RAPIDES_CAISSE[nature] ?? [])
      }
      verifier={refus}
      onValide={async (motif, valideParId) =>
        onEnregistre(
          await mouvementCaisse(
            {
              sessionId: bilan.session._id,
              sens,
              nature,
              montant: Number(montant),
              motif,
              parId: utilisateurId,
              categorie,
              employeId: employe?.id,
            },
            valideParId,
            id,
          ),
        )
      }
      onFermer={onFermer}
      enfants={
        <>
          <Champ
            libelle={traduire("Montant")}
            aide={
              !entree &&
              traduire("Espèces dans le tiroir : {montant}", { montant: formaterMontant(bilan.attendues) })
            }
          >
            <SaisieMontant grand autoFocus valeur={montant} onChange={setMontant} />
          </Champ>
          <Choix
            libelle={traduire("Nature")}
            options={natures.map((valeur) => ({ libelle: LIBELLES_NATURES_CAISSE[valeur], valeur }))}
            actif={nature}
            onChoisir={setNature}
          />
          {employes.length > 0 && (
            <Choix
              libelle={traduire("Employé")}
              aide={traduire("L’avance sera déduite de sa paie du mois.")}
              options={employes.map(({ id: valeur, nom }) => ({ libelle: nom, valeur }))}
              actif={employe?.id}
              onChoisir={(choisi) => setEmployeId(choisi === employeId ? undefined : choisi)}
            />
          )}
          {categories.length > 0 && (
            <Choix
              libelle={traduire("Catégorie")}
              options={categories.map((valeur) => ({ libelle: valeur, valeur }))}
              actif={categorie}
              onChoisir={(choisie) => setCategorie(choisie === categorie ? undefined : choisie)}
            />
          )}
        </>
      }
    />
  );
}

/**
 * Takes only the expected cash, so a caller needs no complete `BilanSession` to word this refusal.
 */
export const refusTiroir = ({ attendues }: Pick<BilanSession, "attendues">): string =>
  traduire("D’après la caisse, le tiroir ne contient que {montant}.", {
    montant: formaterMontant(attendues),
  });

interface ProprietesChoix<Valeur extends string> {
  libelle: string;
  aide?: string;
  options: readonly { libelle: string; valeur: Valeur }[];
  actif: Valeur | undefined;
  onChoisir: (valeur: Valeur) => void;
}

/**
 * A labelled group of quick choices with an optional hint below. The type parameter ties `actif`
 * and `onChoisir` to the values in `options`, so picking a nature yields a `NatureCaisse` and not
 * a plain string. Deselecting is left to the caller: the employee and category handlers clear a
 * value chosen twice, whereas the nature handler keeps it.
 */
const Choix = <Valeur extends string>({ libelle, aide, ...choix }: ProprietesChoix<Valeur>) => (
  <div role="group" aria-label={libelle}>
    <p className="intitule">{libelle}</p>
    <ChoixRapides {...choix} />
    {aide && <p className="mt-1.5 text-xs text-encre-3">{aide}</p>}
  </div>
);
