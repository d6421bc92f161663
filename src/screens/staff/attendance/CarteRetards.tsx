/*
 * Shows the latenesses of a month, justified or not, and lets the manager correct them.
 * `retardsDuMois` gathers them from the notes, the planning and the clockings on each render, so a
 * change in the data reaches the list without any copy to update. Adding, editing and justifying
 * only hand a proposal to `onOuvrir`; cancelling a note is the one thing written from here.
 */
import { AlarmClock, AlarmClockCheck, Pencil, Undo2 } from "lucide-react";
import { useState } from "react";
import type { Mois } from "@/core/data/documents/formes";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { moisJusqua, sousContrat } from "@/domain/staff/employes";
import { periodesPresence, presencesParJour } from "@/domain/staff/presences";
import { estJustifie, type RetardJour, retardsEmploye } from "@/domain/staff/retards";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { useEcriture } from "@/ui/forms/useEcriture";
import { annulerRetard } from "@/writers/staff/personnel";
import type { RetardPropose } from "../fenetres";
import { type Personnel, usePersonnel } from "../usePersonnel";
import { LigneEmploye } from "./LigneEmploye";

/** Latest day first. */
function retardsDuMois(personnel: Personnel, mois: Mois): RetardJour[] {
  // `periode` serves the contract filter, the presences and the latenesses alike, so that all
  // three speak of the same days.
  const { donnees, tous, aujourdhui, fuseau } = personnel;
  const periode = moisJusqua(mois, aujourdhui);
  // Sorted by name first and by day last. The sort of JavaScript is stable, so people late on the
  // same day stay in the order of their names: Anne on the 3rd, Zoé on the 5th and Anne on the 5th
  // come out as Anne 5th, Zoé 5th, Anne 3rd. `filter` has already made a new array, so `tous` is
  // not reordered.
  return tous
    .filter((employe) => sousContrat(employe, periode))
    .sort((a, b) => comparerFrancais(a.nom, b.nom))
    .flatMap(({ id }) => {
      // Presences are grouped by day beforehand, since a lateness is looked for day by day.
      const presences = presencesParJour(periodesPresence(donnees, id, periode, fuseau));
      return retardsEmploye(donnees, { employeId: id, periode, presences }, personnel);
    })
    .sort((a, b) => comparerTextes(b.jour, a.jour));
}

interface Proprietes {
  /**
   * An empty object opens the window with nothing proposed, as the header button does.
   */
  onOuvrir: (retard: RetardPropose) => void;
}

export function CarteRetards({ onOuvrir }: Proprietes) {
  const personnel = usePersonnel();
  const courant = moisDe(personnel.aujourdhui);
  const [mois, setMois] = useState(courant);
  const retards = retardsDuMois(personnel, mois);
  // A row at 0 minutes stays in the list but not in the counts. With 10 minutes, 25 justified and
  // 0, the list has three rows and the header says one not justified and one justified.
  const comptes = retards.filter(({ minutes }) => minutes > 0);
  const justifies = comptes.filter(estJustifie).length;
  const autres = comptes.length - justifies;
  // The key of a row joins employee and day, which relies on `retardsEmploye` giving at most one
  // lateness per person and day. Noting one needs somebody active to choose, hence the disabled
  // button.
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Retards du mois")}
        sousTitre={joindre(
          autres > 0 && traduirePluriel(autres, "{n} non justifié", "{n} non justifiés"),
          justifies > 0 && traduirePluriel(justifies, "{n} justifié", "{n} justifiés"),
        )}
        actions={
          <>
            <ChoixDate pas="mois" valeur={mois} actuelle={courant} max={courant} onChange={setMois} />
            <Bouton icone={AlarmClock} disabled={!personnel.actifs.length} onClick={() => onOuvrir({})}>
              {traduire("Noter un retard")}
            </Bouton>
          </>
        }
      />
      {retards.length ? (
        <ul className="divide-y divide-trait">
          {retards.map((retard) => (
            <LigneRetard key={`${retard.employeId} ${retard.jour}`} retard={retard} onOuvrir={onOuvrir} />
          ))}
        </ul>
      ) : (
        <EtatVide
          icone={AlarmClockCheck}
          titre={traduire("Aucun retard ce mois-ci")}
          description={traduire(
            "Une arrivée pointée après l’heure prévue au planning apparaît ici d’elle-même ; notez les autres avec « Noter un retard ».",
          )}
        />
      )}
    </CadreCarte>
  );
}

/**
 * One lateness, with what was planned, what was clocked and the note if there is one.
 */
function LigneRetard({ retard, onOuvrir }: Proprietes & { retard: RetardJour }) {
  const { employeId, jour, minutes, calcule, prevu, arrivee, note } = retard;
  // A lateness whose employee has no record any more still gets a row, named "?".
  const nom = fichesEmployes(usePersonnel().donnees).get(employeId)?.nom ?? "?";
  const { occupe, ecrire } = useEcriture();
  const justifie = estJustifie(retard);
  // Writes nothing: it opens the window filled with this row. "Justifier" passes true to have the
  // switch already on, the pencil passes the state as it is.
  const modifier = (justifier: boolean) =>
    onOuvrir({ employeId, jour, minutes, justifie: justifier, motif: note?.motif });
  // Takes the id of the note because only a note can be withdrawn; a lateness that is merely
  // calculated has none, and no such button. The message comes after the write, so a failure
  // announces nothing.
  const annuler = async (noteId: string) => {
    await annulerRetard(noteId, auteurCourant());
    notifier(traduire("Retard annulé"), { detail: joindre(nom, dateCourte(jour)) });
  };
  // "Justifier" disappears once there is nothing left to excuse, at 0 minutes or when already
  // justified. The label of the undo button depends on `calcule`: with 12 minutes calculated and a
  // note of 5, withdrawing the note goes back to the clocked lateness; with 0 calculated, it
  // cancels the lateness altogether.
  return (
    <LigneEmploye
      employeId={employeId}
      nom={nom}
      detail={joindre(
        dateCourte(jour),
        prevu && traduire("prévu à {heure}", { heure: prevu }),
        arrivee && traduire("pointé à {heure}", { heure: formaterHeure(arrivee) }),
        note?.motif,
      )}
    >
      <Pastille ton={minutes > 0 ? "alerte" : "succes"}>
        {minutes > 0 ? traduire("+{n} min", { n: minutes }) : traduire("À l’heure")}
      </Pastille>
      {note && (
        <Pastille ton={justifie ? "succes" : "neutre"}>
          {justifie ? traduire("Justifié") : traduire("Noté")}
        </Pastille>
      )}
      {minutes > 0 && !justifie && (
        <Bouton taille="sm" variante="fantome" onClick={() => modifier(true)}>
          {traduire("Justifier")}
        </Bouton>
      )}
      <BoutonIcone
        icone={Pencil}
        libelle={traduire("Modifier ce retard")}
        onClick={() => modifier(justifie)}
      />
      {note && (
        <BoutonIcone
          icone={Undo2}
          libelle={calcule > 0 ? traduire("Revenir au retard pointé") : traduire("Annuler ce retard")}
          disabled={occupe}
          onClick={() => void ecrire(() => annuler(note._id))}
        />
      )}
    </LigneEmploye>
  );
}
