/*
 * Collects a prescription for the regulated drugs of a sale and writes it once the approval dialog
 * has named an approver. The fields live in local state. The approval dialog is given `refus` to
 * check them and `onValide` to save them. Saving builds the patient, draws a register number from
 * the local store, awaits the write and only then informs the parent through `onInscrite`. The
 * document id is chosen when the dialog mounts, so a second attempt from the same open dialog
 * names the same document.
 */
import { Pill } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { chiffresSeuls } from "@/core/settings/nombres";
import { DialogueMotifCodeGerant } from "@/dialogs/approval/DialogueMotifCodeGerant";
import { listesMedicaments, type MedicamentListe, numeroOrdonnance } from "@/domain/catalogue/medicaments";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { Saisie } from "@/ui/forms/Saisie";
import { creerOrdonnance } from "@/writers/sales/services";

/**
 * Ceiling in years: a larger typed age is brought down to this value instead of being refused.
 */
const AGE_MAX = 130;

interface Proprietes {
  commandeId: string;
  /** Regulated drugs of the sale that no prescription covers yet. */
  lignes: readonly MedicamentListe[];
  /**
   * Called after the write has resolved, so the parent can count on the prescription being
   * created.
   */
  onInscrite: () => void;
  onFermer: () => void;
}

/** Enters a prescription in the register, under the code of the pharmacist, before the sale is paid. */
export function DialogueOrdonnance({ commandeId, lignes, onInscrite, onFermer }: Proprietes) {
  // Falls back to an empty string when the session has no user.
  const parId = useStore(sessionUtilisateur, (session) => session.utilisateur?._id ?? "");
  // Worked out again at each render from the server clock, so the limit used by `refus` and the
  // date field can move on while the dialog stays open. The initial `dateOrdonnance` keeps the day
  // of the first render.
  const aujourdhui = jourLocal(maintenantServeur());
  // The initializer runs once per mount. Calling `nouvelId()` directly in the body would give
  // another id at each render, and a retry after a failed write would then create under a
  // different id.
  const [id] = useState(() => `ordonnance:${nouvelId()}`);
  const [prescripteur, setPrescripteur] = useState("");
  const [nom, setNom] = useState("");
  const [age, setAge] = useState("");
  const [telephone, setTelephone] = useState("");
  const [dateOrdonnance, setDateOrdonnance] = useState(aujourdhui);

  // Returns the message of the first failing field, in screen order, or undefined when the entry
  // is acceptable. Names made only of spaces count as empty. Days are compared as text, which
  // follows calendar order for the year-month-day values of a date input; today itself is
  // accepted.
  const refus = () => {
    if (!prescripteur.trim()) return traduire("Indiquez le prescripteur.");
    if (!nom.trim()) return traduire("Indiquez le nom du patient.");
    if (!dateOrdonnance || dateOrdonnance > aujourdhui) return traduire("Vérifiez la date de l’ordonnance.");
  };

  return (
    <DialogueMotifCodeGerant
      titre={traduire("Validation du pharmacien")}
      icone={Pill}
      besoinPinGerant
      utilisateurId={parId}
      motifsRapides={[]}
      motifAuto={traduire("Ordonnance")}
      verifier={refus}
      onValide={async (_motif, valideParId) => {
        // Optional keys are left out rather than stored empty, since spreading `false` or "" adds
        // nothing. The age is tested against "" and not for truthiness, so "0" for an infant is
        // kept as 0.
        const patient = {
          nom: nom.trim(),
          ...(age !== "" && { age: Number(age) }),
          ...(telephone.trim() && { telephone: telephone.trim() }),
        };
        // Reads the store at the moment of approval, not at render, so the number takes into
        // account the prescriptions that arrived while the dialog was open.
        const numero = numeroOrdonnance(donneesLocales.getState().ordonnances);
        await creerOrdonnance(
          {
            numero,
            commandeId,
            prescripteur: prescripteur.trim(),
            patient,
            dateOrdonnance,
            lignes: lignes.map(({ produitId, nom: medicament, qte, liste }) => ({
              produitId,
              nom: medicament,
              qte,
              liste,
            })),
            parId,
            valideParId,
          },
          id,
        );
        // A rejected write throws at the `await` above and never reaches this call.
        onInscrite();
      }}
      onFermer={onFermer}
      enfants={
        <>
          <ul className="divide-y divide-trait rounded-xl border border-trait">
            {lignes.map(({ produitId, nom: medicament, qte, liste }) => (
              <li key={produitId} className="flex items-center gap-3 px-3.5 py-2.5">
                <span className="min-w-0 flex-1 font-medium wrap-anywhere">
                  <span className="chiffres text-encre-2">{qte} ×</span> {medicament}
                </span>
                <Pastille ton="alerte">{listesMedicaments[liste]}</Pastille>
              </li>
            ))}
          </ul>
          <Champ libelle={traduire("Prescripteur")}>
            <Saisie
              autoFocus
              maxLength={80}
              value={prescripteur}
              onChange={({ target }) => setPrescripteur(target.value)}
            />
          </Champ>
          <Champ libelle={traduire("Nom du patient")}>
            <Saisie maxLength={80} value={nom} onChange={({ target }) => setNom(target.value)} />
          </Champ>
          <div className="grid grid-cols-2 gap-3">
            <Champ libelle={traduire("Âge (facultatif)")}>
              <Saisie
                inputMode="numeric"
                suffixe={traduire("ans")}
                value={age}
                onChange={({ target }) => {
                  // Typing 145 gives min(130, 145), so the field shows 130.
                  const annees = Math.min(AGE_MAX, chiffresSeuls(target.value));
                  // An emptied field stays "" so that "no age given" remains distinct from an age
                  // of 0.
                  setAge(target.value === "" ? "" : `${annees}`);
                }}
              />
            </Champ>
            <Champ libelle={traduire("Téléphone (facultatif)")}>
              <Saisie
                type="tel"
                maxLength={20}
                value={telephone}
                onChange={({ target }) => setTelephone(target.value)}
              />
            </Champ>
          </div>
          <Champ libelle={traduire("Date de l’ordonnance")}>
            <Saisie
              type="date"
              max={aujourdhui}
              value={dateOrdonnance}
              onChange={({ target }) => setDateOrdonnance(target.value)}
            />
          </Champ>
        </>
      }
    />
  );
}
