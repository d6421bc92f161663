/*
 * Pays a washer the rest of the day's share in cash from an open till. The amount is worked out
 * once when the window opens, checked again against current data before paying, then written as a
 * till movement.
 */
import { HandCoins } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { ARemettre, FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { partsLaveurs } from "@/domain/workshop/partsLaveurs";
import { travauxEtat } from "@/domain/workshop/travaux";
import { verserPartLaveur } from "@/writers/workshop/lavages";
import type { SuiteAtelier } from "../fenetres";
import { partLaveur } from "./partLaveur";

/**
 * Reads the store directly instead of through a hook, so a later call sees payments that have
 * reached the store since. A washer without an entry for today is owed 0.
 */
const resteDu = (laveurId: string): number => {
  const donnees = donneesLocales.getState();
  const depuis = debutJourneeCourante().toISOString();
  const parts = partsLaveurs(travauxEtat(donnees), donnees.mouvementsCaisse, depuis, partLaveur());
  return parts.find((part) => part.laveurId === laveurId)?.reste ?? 0;
};

/** Hands a washer what is left of their share of the day, from the drawer. */
export function FenetrePartLaveur({ laveurId, onFermer }: { laveurId: string } & SuiteAtelier) {
  // Drawn once per opened window, so a second try after a failed write carries the same movement
  // id.
  const [id] = useState(() => tirerId("mouvement_caisse"));
  // Frozen at opening, so the sum on screen is the sum paid. If it opened at 3000 and another till
  // has since paid that, the rest is 0, below 3000, and `verifier` refuses. If new washes raise
  // the rest to 4500, 3000 is still paid and 1500 stays due.
  const [montant] = useState(() => resteDu(laveurId));
  const nom = nomUtilisateur(donneesLocales.getState(), laveurId);
  return (
    <FenetreEspeces
      titre={traduire("Verser sa part à {nom}", { nom })}
      icone={HandCoins}
      montant={montant}
      id={id}
      sansCaisse={traduire("Ouvrez votre caisse pour verser sa part.")}
      motifs={enFrancais("Part du jour")}
      verifier={() =>
        resteDu(laveurId) < montant
          ? traduire("Une autre caisse vient de verser sa part à {nom}.", { nom })
          : undefined
      }
      enregistrer={async (motif, tiroir) => {
        const dit = enFrancais("{motif} · {nom}", { motif, nom });
        await verserPartLaveur({ laveurId, montant, motif: dit }, tiroir, id);
        notifier(traduire("Part versée"), { detail: joindre(nom, formaterMontant(montant)) });
        onFermer();
      }}
      onFermer={onFermer}
    >
      <ARemettre montant={montant} />
    </FenetreEspeces>
  );
}
