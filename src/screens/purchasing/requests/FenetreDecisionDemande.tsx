/*
 * Lets one person answer a purchase or expense request, either refusing it or granting something
 * other than what was asked. The form starts from the lines and amount held in etat, and the
 * nature of the request decides which of the two can be edited. On submit, verifier judges the
 * entry by the kind of answer, then enregistrer writes the decision under the current author,
 * notifies and closes. A refusal shows the reason field alone and never sends lines or an amount.
 */
import { ClipboardCheck, ClipboardX } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { type LigneDemandeSaisie, LignesDemande, lignesDemandees } from "@/dialogs/purchasing/LignesDemande";
import { type EtatDemandeAchat, verifierDemandeAchat } from "@/domain/purchasing/demandesAchat";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { deciderDemandeAchat } from "@/writers/purchasing/demandesAchat";

/**
 * Holds lines and amount side by side whatever the nature of the request; enregistrer picks the
 * one that counts, so the other just keeps its starting value.
 */
interface Saisie {
  lignes: readonly LigneDemandeSaisie[];
  montant: number;
  motif: string;
}

interface Proprietes {
  etat: EtatDemandeAchat;
  rejet: boolean;
  onFermer: () => void;
}

/**
 * The form may keep a line whose quantity went down to 0, and this filter takes it out before
 * checking and saving. With quantities 5 and 0, only the line of 5 is granted. Both verifier and
 * enregistrer must go through it, or what is checked would differ from what is written.
 */
const gardees = (lignes: Saisie["lignes"]) => lignesDemandees(lignes).filter(({ quantite }) => quantite > 0);

/** Says no with a reason, or yes to something else than what was asked. */
export function FenetreDecisionDemande({ etat, rejet, onFermer }: Proprietes) {
  const { demande, lignes, montant } = etat;
  const achat = demande.nature === "achat";
  const nom = nomUtilisateur(useListes(), demande.parId);
  const formulaire = useFormulaire<Saisie>({
    // The rank becomes the key of each line, so the first gets "0" and the second "1". The ranks
    // are read once here and stay with their lines in the form.
    depart: () => ({
      lignes: lignes.map((ligne, rang) => ({ ...ligne, cle: String(rang) })),
      montant,
      motif: "",
    }),
    // A refusal needs at least three characters once the spaces around them are trimmed: "ok" is
    // turned down, "non" passes. An approval is checked as if the request itself had asked for the
    // granted lines and amount, and its message may stay empty.
    verifier: (saisie) =>
      rejet
        ? { motif: saisie.motif.trim().length < 3 && traduire("Indiquez la raison du rejet.") }
        : {
            ...verifierDemandeAchat({ ...demande, lignes: gardees(saisie.lignes), montant: saisie.montant }),
            // What the expense is for was checked when it was asked.
            motif: false,
          },
    enregistrer: async (saisie) => {
      // Only the part that fits the nature is granted. On a refusal this object is still built,
      // but spreading false below adds nothing to the decision.
      const accorde = achat ? { lignes: gardees(saisie.lignes) } : { montant: saisie.montant };
      await deciderDemandeAchat(demande, rejet ? "rejetee" : "validee", auteurCourant(), {
        ...(!rejet && accorde),
        motif: saisie.motif,
      });
      // Reached only once the write has succeeded: if deciderDemandeAchat throws, no success is
      // announced and the window is not closed from here.
      notifier(rejet ? traduire("Demande rejetée") : traduire("Demande validée"), { detail: nom });
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      taille="lg"
      danger={rejet}
      icone={rejet ? ClipboardX : ClipboardCheck}
      titre={rejet ? traduire("Rejeter la demande") : traduire("Valider en changeant")}
      description={traduire("Demande de {nom}, {date}", { nom, date: dateHeureCourte(demande.creeLe) })}
      onFermer={onFermer}
      action={rejet ? traduire("Rejeter") : traduire("Valider¦demande")}
    >
      {!rejet && achat && (
        <ChampDe groupe de={formulaire} nom="lignes" libelle={traduire("Articles")}>
          {({ valeur, onChange }) => <LignesDemande garderRetirees lignes={valeur} onChange={onChange} />}
        </ChampDe>
      )}
      {!rejet && !achat && (
        <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant accordé")}>
          {(champ) => <SaisieSomme {...champ} grand />}
        </ChampDe>
      )}
      <ChampDe
        de={formulaire}
        nom="motif"
        libelle={rejet ? traduire("Raison du rejet") : traduire("Mot pour la personne (facultatif)")}
      >
        {(champ) => (
          <SaisieLongue
            {...champ}
            rows={2}
            maxLength={300}
            autoFocus={rejet}
            placeholder={
              rejet
                ? traduire("Ex. : stock suffisant, à voir lundi")
                : traduire("Ex. : moitié moins cette semaine")
            }
          />
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}
