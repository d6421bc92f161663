import { HandCoins } from "lucide-react";
import { useStore } from "zustand";
import { useUtilisateur } from "@/core/access/session";
import type { Paie, ReglementPaie } from "@/core/data/documents/personnel";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { MODES_PAIEMENT_SALAIRE } from "@/domain/staff/libellesPersonnel";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_MODES } from "@/ui/theme/icones";
import { verserSalaire } from "@/writers/staff/paies";
import { numeroVersement } from "../employee/numeroVersement";
import { caisseDe, refusEspeces } from "./especes";

type Mode = ReglementPaie["mode"];

const MODES = Object.entries(MODES_PAIEMENT_SALAIRE).map(([id, libelle]) => ({
  id: id as Mode,
  libelle,
  icone: ICONES_MODES[id as Mode],
}));

interface Proprietes {
  employe: EmployeCourant;
  paie: Paie;
  onFermer: () => void;
}

export function FenetreVersement({ employe, paie, onFermer }: Proprietes) {
  const { nom, paiement } = employe;
  const numero = numeroVersement(employe);
  const { net } = paie.ligne;
  const utilisateur = useUtilisateur();
  const caisseOuverte = useStore(donneesLocales, (donnees) => !!caisseDe(donnees, utilisateur));
  const formulaire = useFormulaire<{ mode: Mode; reference: string }>({
    bref: true,
    depart: () => ({ mode: paiement?.mode ?? "especes", reference: "" }),
    verifier: ({ mode }) => {
      const donnees = donneesLocales.getState();
      // Whatever was paid meanwhile, the writer says.
      if (mode !== "especes" || indexer(donnees.reglementsPaies, "paieId").has(paie._id)) return {};
      return {
        mode: refusEspeces(donnees, {
          montant: net,
          utilisateur,
          demanderGerant: traduire(
            "Une sortie d’espèces demande un gérant : demandez-lui de verser le salaire.",
          ),
        }),
      };
    },
    enregistrer: async ({ mode, reference }) => {
      const session = caisseDe(donneesLocales.getState(), utilisateur);
      const parId = utilisateur?._id ?? "";
      const caisse = session && { sessionId: session._id, valideParId: parId };
      await verserSalaire(
        paie,
        nom,
        { mode, reference: mode === "especes" ? undefined : reference, caisse },
        parId,
      );
      notifier(traduire("Salaire versé"), { detail: joindre(nom, formaterMontant(net)) });
      await relireDonnees();
      onFermer();
    },
  });
  const mode = useValeurs(formulaire, (valeurs) => valeurs.mode);
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={HandCoins}
      titre={traduire("Verser {montant} à {nom}", { montant: formaterMontant(net), nom })}
      onFermer={onFermer}
      action={traduire("Confirmer le versement")}
    >
      <ChampDe groupe de={formulaire} nom="mode" libelle={traduire("Moyen")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Moyen")}
            options={MODES}
            valeur={valeur}
            onChoisir={onChange}
            className="sm:grid-cols-3"
          />
        )}
      </ChampDe>
      {mode === "especes" ? (
        <Encart ton={caisseOuverte ? "info" : "alerte"}>
          {caisseOuverte
            ? traduire(
                "Le salaire sort de votre caisse ouverte : une dépense « Salaires », inscrite au journal.",
              )
            : traduire("Ouvrez votre caisse pour verser un salaire en espèces.")}
        </Encart>
      ) : (
        <ChampDe
          de={formulaire}
          nom="reference"
          libelle={traduire("Référence de la transaction")}
          aide={numero && traduire("Numéro de l’employé : {numero}", { numero })}
        >
          {(champ) => <SaisieTexte {...champ} maxLength={40} />}
        </ChampDe>
      )}
    </FenetreFormulaire>
  );
}
