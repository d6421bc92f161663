/*
 * Hires a new employee or edits an existing one with the same form; an existing record found under
 * `employeId` makes it an edit. Saving runs in a fixed order: the record first, then its files,
 * then a reread of the local data, and last the opening of the employee's card. Each step waits
 * for the one before, so a failure stops the rest and leaves the form's choices available for
 * another try.
 */
import { IdCard } from "lucide-react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { joindre } from "@/core/settings/textes";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { ficheSaisie, refusEmploye, saisieEmploye } from "@/domain/staff/ficheEmploye";
import { documentsEmploye } from "@/domain/staff/fichiersEmploye";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { ajouterDocumentEmploye, retirerDocumentEmploye } from "@/writers/staff/fichiersEmploye";
import { embaucherEmploye, modifierEmploye } from "@/writers/staff/personnel";
import type { SuiteFenetre } from "../fenetres";
import {
  ChampsCompte,
  ChampsContrat,
  ChampsIdentite,
  ChampsProche,
  ChampsRemuneration,
  type SaisieFiche,
} from "./ChampsEmploye";
import { ChampsFichiers } from "./ChampsFichiers";

/** Withdraws and adds what was chosen; a second try finds what the first one wrote. */
async function ecrireFichiers(
  { photo, pieces, retirees }: SaisieFiche,
  employe: { id: string; nom: string },
) {
  const parId = auteurCourant();
  const stockes = documentsEmploye(donneesLocales.getState(), employe.id);
  // Marked ids are matched against what the store holds now, so an id that is no longer there is
  // skipped.
  const retraits = stockes.pieces.filter(({ _id }) => retirees.includes(_id));
  // Only null removes portraits, and it takes every stored one, not just the one on display. With
  // two stored portraits and one marked document, null gives three withdrawals, while undefined or
  // a new photo gives one.
  for (const stocke of photo === null ? [...stockes.photos, ...retraits] : retraits)
    await retirerDocumentEmploye(stocke, employe.nom, parId);
  // The id was drawn when the file was chosen, not here, which is what lets a repeated save name
  // the same document.
  if (photo) await ajouterDocumentEmploye(employe, { nature: "photo", fichier: photo }, parId, photo.id);
  for (const piece of pieces)
    await ajouterDocumentEmploye(employe, { nature: "piece", fichier: piece }, parId, piece.id);
}

/** Hires somebody, or changes their record. */
export function FenetreSaisieEmploye({ employeId, onFermer, ouvrir }: SuiteFenetre & { employeId?: string }) {
  // Called again at save time, so the changes are compared with the record as it is then. Without
  // an `employeId` the lookup is meant to find nothing, and the form starts as a hire.
  const lire = () => fichesEmployes(donneesLocales.getState()).get(employeId ?? "");
  const formulaire = useFormulaire<SaisieFiche>({
    // The file lists start empty because they hold only changes made in this form; documents
    // already stored are read from the store.
    depart: () => ({
      ...saisieEmploye(lire(), jourLocal(maintenantServeur())),
      pieces: [],
      retirees: [],
    }),
    verifier: refusEmploye,
    enregistrer: async (saisie, cle) => {
      const avant = lire();
      const fiche = ficheSaisie(saisie, jourLocal(maintenantServeur()), avant);
      const parId = auteurCourant();
      // The hire runs only when there is no earlier record, and has to come before the files,
      // which need the id it returns. Both writes build their key from the form's `cle`, with a
      // different prefix for a hire and an edit.
      const id = avant?.id ?? (await embaucherEmploye(fiche, parId, `employe:${cle}`))._id;
      if (avant) await modifierEmploye(avant, fiche, parId, `employe_modif:${cle}`);
      await ecrireFichiers(saisie, { id, nom: fiche.nom });
      notifier(avant ? traduire("Fiche enregistrée") : traduire("Employé ajouté"), {
        detail: avant ? fiche.nom : joindre(fiche.nom, fiche.poste),
      });
      // The card that opens next reads the store.
      await relireDonnees();
      // Uses the id settled above, so a new hire's card opens as readily as an edited one.
      ouvrir({ genre: "employe", employeId: id });
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="xl"
      icone={IdCard}
      titre={
        employeId
          ? traduire("Modifier la fiche de {nom}", { nom: lire()?.nom ?? "" })
          : traduire("Nouvel employé")
      }
      description={traduire(
        "Avec ou sans compte de caisse : agent de sécurité, plongeuse et journaliers ont aussi leur fiche.",
      )}
      onFermer={onFermer}
      action={employeId ? traduire("Enregistrer") : traduire("Ajouter l’employé")}
      className="flex flex-col"
    >
      <ChampsIdentite de={formulaire} />
      <ChampsFichiers de={formulaire} employeId={employeId} />
      <ChampsContrat de={formulaire} />
      <ChampsRemuneration de={formulaire} employeId={employeId} />
      <ChampsCompte de={formulaire} employeId={employeId} />
      <ChampsProche de={formulaire} />
    </FenetreFormulaire>
  );
}
