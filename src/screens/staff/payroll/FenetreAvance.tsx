/*
 * Records a salary advance by one of two paths. Cash from the user's own till goes through
 * bougerEspeces as a till movement that carries the employee's id; any other source is written by
 * enregistrerAvanceSalaire and leaves the till alone. The same description of the cash movement
 * serves the form's check and the write itself. After either write come a notification, a reread
 * of the local data and the closing of the window, in that order.
 */
import { Banknote, Coins, Vault } from "lucide-react";
import { demandeAccord } from "@/core/access/droits";
import type { AvanceSalaire } from "@/core/data/documents/personnel";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { motifAStocker } from "@/dialogs/approval/motifs";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import { bougerEspeces, type Especes, refusEspeces } from "@/dialogs/till/especes";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_MODES } from "@/ui/theme/icones";
import { enregistrerAvanceSalaire } from "@/writers/staff/paies";
import { mouvementCaisse } from "@/writers/till/caisse";
import { numeroVersement } from "../employee/numeroVersement";

/**
 * "caisse" is not a payment mode of a stored advance. It is the extra value that selects the till
 * path, and it has to be ruled out before the source can be saved as a mode.
 */
type Source = "caisse" | AvanceSalaire["mode"];

interface SaisieAvance {
  source: Source;
  montant: number;
  reference: string;
  motif: string;
}

/**
 * Two of the choices are cash: "caisse" takes it out of the open till, "especes" does not touch
 * the till.
 */
const SOURCES: readonly { id: Source; libelle: string; icone: typeof Banknote }[] = [
  { id: "caisse", libelle: traduire("Espèces de ma caisse"), icone: Banknote },
  { id: "especes", libelle: traduire("Espèces hors caisse"), icone: Vault },
  { id: "momo", libelle: traduire("Mobile Money"), icone: ICONES_MODES.momo },
  { id: "virement", libelle: traduire("Virement"), icone: ICONES_MODES.virement },
];

/**
 * The tests narrow step by step: "especes" first, then whatever else is not the till, so that
 * "momo" and "virement" share a text and the last one is left for "caisse".
 */
function avis(source: Source): string {
  if (source === "especes")
    return traduire(
      "Versée hors de la caisse (coffre, fonds du gérant) : la caisse n’est pas touchée. Elle sera déduite de la paie de ce mois.",
    );
  if (source !== "caisse")
    return traduire("La caisse n’est pas touchée. L’avance sera déduite de la paie de ce mois.");
  return traduire(
    "L’avance sort de votre caisse ouverte (sortie « Avance ») et sera déduite de la paie de ce mois.",
  );
}

/** From the drawer of whoever may take cash out alone. */
const deLaCaisse = (montant: number, cle: string): Especes => ({
  montant,
  id: `mouvement_caisse:${cle}`,
  // Returns a message to refuse and undefined to accept. When the user's role would need someone's
  // agreement to take cash out, the advance is refused outright, with advice to have a manager pay
  // it.
  verifier: () =>
    demandeAccord(utilisateurCourant().role, "caisse.sortie")
      ? traduire("Une sortie d’espèces demande un gérant : demandez-lui de verser l’avance.")
      : undefined,
});

/**
 * Made in French for storage. The form starts with its translation, and on saving it is passed to
 * motifAStocker beside the typed text.
 */
const motifPropose = ({ nom }: Pick<EmployeCourant, "nom">) =>
  enFrancais("Avance sur salaire · {nom}", { nom });

interface Proprietes {
  employe: EmployeCourant;
  onFermer: () => void;
}

/** Money given before the pay that takes it back. */
export function FenetreAvance({ employe, onFermer }: Proprietes) {
  const { nom, paiement } = employe;
  const numero = numeroVersement(employe);
  const caisse = useCaisse();
  // The starting source is the user's till if there is one, then the employee's own payment mode,
  // then cash outside the till. Someone normally paid by "momo" thus starts on "caisse" while a
  // till is open, and on "momo" otherwise.
  const formulaire = useFormulaire<SaisieAvance>({
    depart: () => ({
      source: caisse ? "caisse" : (paiement?.mode ?? "especes"),
      montant: 0,
      reference: "",
      motif: traduireStocke(motifPropose(employe)),
    }),
    // A field passes when its entry is falsy. The amount must be above 0 before the till is
    // consulted, and the till is consulted for "caisse" only: an amount of 0 gives the same
    // message whatever the source.
    verifier: ({ source, montant, motif }, cle) => ({
      montant:
        montant > 0
          ? source === "caisse" && refusEspeces(deLaCaisse(montant, cle))
          : traduire("Indiquez le montant."),
      motif: !motif.trim() && traduire("Indiquez le motif."),
    }),
    // The key given by the form goes into the id of whichever document is written. On the till
    // path deLaCaisse and mouvementCaisse must build the same id from it, since both speak of one
    // movement.
    enregistrer: async ({ source, montant, reference, motif: saisi }, cle) => {
      const parId = auteurCourant();
      const motif = motifAStocker(saisi.trim(), [motifPropose(employe)]);
      // The reference is dropped for "especes": its field is hidden for that source, but may still
      // hold text typed while another source was selected.
      if (source !== "caisse")
        await enregistrerAvanceSalaire(
          { montant, mode: source, motif, reference: source === "especes" ? undefined : reference },
          employe,
          parId,
          `avance_salaire:${cle}`,
        );
      else
        await bougerEspeces(deLaCaisse(montant, cle), parId, (tiroir) =>
          mouvementCaisse(
            {
              ...tiroir,
              sens: "sortie",
              nature: "avance",
              montant,
              motif,
              employeId: employe.id,
            },
            `mouvement_caisse:${cle}`,
          ),
        );
      // Reached only when the write has succeeded. If it throws, no success message appears and
      // onFermer is not called.
      notifier(traduire("Avance enregistrée"), { detail: joindre(nom, formaterMontant(montant)) });
      // Awaited before closing, so the window stays until the local data has been read again.
      await relireDonnees();
      onFermer();
    },
  });
  // Only the source is watched here, because it alone decides which notice and fields are
  // displayed.
  const source = useValeurs(formulaire, (valeurs) => valeurs.source);
  // "caisse" stays selectable without an open till; the explanation then gives way to a request to
  // open one. The reference field is for "momo" and "virement", and nothing in the form's check
  // makes it mandatory.
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={Coins}
      titre={traduire("Avance sur salaire")}
      description={nom}
      onFermer={onFermer}
      action={traduire("Verser l’avance")}
    >
      <ChampDe groupe de={formulaire} nom="source" libelle={traduire("Versée par")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Versée par")}
            options={SOURCES}
            valeur={valeur}
            onChoisir={onChange}
          />
        )}
      </ChampDe>
      {source === "caisse" && !caisse ? (
        <AvisCaisse>{traduire("Ouvrez votre caisse pour verser une avance en espèces.")}</AvisCaisse>
      ) : (
        <Encart ton="info">{avis(source)}</Encart>
      )}
      <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant")}>
        {(champ) => <SaisieSomme {...champ} grand autoFocus />}
      </ChampDe>
      {(source === "momo" || source === "virement") && (
        <ChampDe
          de={formulaire}
          nom="reference"
          libelle={traduire("Référence de la transaction")}
          aide={numero && traduire("Numéro de l’employé : {numero}", { numero })}
        >
          {(champ) => <SaisieTexte {...champ} maxLength={40} />}
        </ChampDe>
      )}
      <ChampDe de={formulaire} nom="motif" libelle={traduire("Motif")}>
        {(champ) => <SaisieTexte {...champ} maxLength={80} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}
