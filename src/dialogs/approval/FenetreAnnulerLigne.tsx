import { CircleX } from "lucide-react";
import { useState } from "react";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { type TexteStocke, traduire, traduireStocke } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { quantiteEtNom } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { ligneEtServies } from "@/domain/orders/etatsLignes";
import { annulerLigne } from "@/writers/orders/lignes";
import { FenetreMotif } from "./FenetreMotif";

interface Proprietes {
  ligne: Ligne;
  motifs: readonly TexteStocke[];
  onFermer: () => void;
}

/** Cancels a line that was sent, and what was served with it. */
export function FenetreAnnulerLigne({ ligne, motifs, onFermer }: Proprietes) {
  // One id for each line, kept for a second try: it cancels only what the first left.
  const [ids] = useState(() => new Map<string, IdDe<"annulation">>());

  const idAnnulation = (ligneId: string) => {
    const id = ids.get(ligneId) ?? tirerId("annulation");
    ids.set(ligneId, id);
    return id;
  };
  const annuler = async (motif: string, valideParId: IdPersonne) => {
    for (const une of ligneEtServies(donneesLocales.getState(), ligne))
      await annulerLigne(une, { motif, parId: auteurCourant(), valideParId }, idAnnulation(une._id));
    // The line leaves with the window: later, the next one would slip under the finger.
    await relireDonnees();
    notifier(traduire("Article annulé"), { detail: joindre(quantiteEtNom(ligne), traduireStocke(motif)) });
    onFermer();
  };
  return (
    <FenetreMotif
      titre={traduire("Annuler {nom}", { nom: quantiteEtNom(ligne) })}
      icone={CircleX}
      danger
      accord="ligne.annuler"
      montant={montantLigne(ligne)}
      motifs={motifs}
      onValide={annuler}
      onFermer={onFermer}
    />
  );
}
