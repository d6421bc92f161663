/*
 * Shows what a shift produced at a station and ends it, with or without a printed ticket. Both
 * buttons go through `cloturer`, which writes the closing first, then prints if asked, tells the
 * parent and closes the window. While it runs, `occupe` holds the window and disables the footer
 * buttons. The figures come ready in `bilan`; the only thing typed here is the note for the
 * manager.
 */
import { LogOut, Printer } from "lucide-react";
import { useState } from "react";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { IdPersonne } from "@/core/data/documents/formes";
import { signalerEchec } from "@/core/device/notifications";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formatDuree } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketServiceStation } from "@/devices/tickets/ticketRapportCaisse";
import { type BilanQuart, bilanFigeQuart } from "@/domain/service/quarts";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { ChampTexteLong } from "@/ui/forms/Champ";
import { iconeStation } from "@/ui/theme/NomStation";
import { cloturerService } from "@/writers/service/quarts";
import { IndicateursProduction } from "./IndicateursProduction";

/**
 * The parent works out `bilan` and passes it in, so the figures on screen, in the record and on
 * the ticket share one source.
 */
interface Proprietes {
  bilan: BilanQuart;
  /** Whose shift it is. */
  nom: string;
  /** Who ends it. */
  parId: IdPersonne;
  /** Tickets that the station leaves to the next shift. */
  aPreparer: number;
  onFermer: () => void;
  /**
   * Called after the closing is written and before `onFermer`, with the same `bilan` that was
   * shown.
   */
  onCloture?: (bilan: BilanQuart) => void;
}

/** Ends a shift at a station, with what it produced. */
export function FenetreCloturerService({ bilan, nom, parId, aPreparer, onFermer, onCloture }: Proprietes) {
  // Renamed because `nom` is already the person whose shift it is.
  const { ajoutes, nom: nomStation } = useStationsCourantes();
  const [note, setNote] = useState("");
  // Says which of the two ways is running, not just that one is: the button pressed shows its
  // progress while the others are only disabled. Undefined means idle.
  const [occupe, setOccupe] = useState<"impression" | "simple">();
  const { quart, jusqua, dureeMinutes, cadence, top } = bilan;
  const station = nomStation(quart.station);
  // Worked out once, for both the description of the window and the ticket.
  const duree = formatDuree(dureeMinutes);

  const cloturer = async (maniere: "impression" | "simple") => {
    // Set before the first `await`, so that the buttons are disabled during the write and a second
    // click does not start another closing.
    setOccupe(maniere);
    try {
      // Must come before the printing: if the write fails, control jumps to the `catch` and no
      // ticket comes out for a shift that is still open. What is stored is the result of
      // `bilanFigeQuart`, not `bilan` itself.
      await cloturerService(quart, bilanFigeQuart(bilan), parId, note);
      if (maniere === "impression") {
        // A note made only of spaces becomes undefined here, so the ticket gets no blank note; the
        // write above receives the text as typed.
        const service = { station, nom, duree, bilan, note: note.trim() || undefined };
        // Not awaited: the shift is already closed, and a slow printer must not keep the window
        // open. The job is addressed to the station of the shift.
        void imprimerTicket(traduire("Bilan du service"), ticketServiceStation(service), {
          poste: quart.station,
        });
      }
      onCloture?.(bilan);
      onFermer();
    } catch (echec) {
      // The failure is reported and the window stays open with its note, ready for another try.
      signalerEchec(echec);
    } finally {
      // Runs on success and on failure alike; without it a failed closing would leave the window
      // held with its buttons disabled.
      setOccupe(undefined);
    }
  };

  // The pace line appears only above zero and the warning only when tickets are left. Those
  // tickets do not prevent the closing; the text says that they stay for the next shift.
  return (
    <Fenetre
      forme="panneau"
      titre={traduire("Clôturer le service de {nom}", { nom })}
      description={traduire("{poste} · de {debut} à {fin} · {duree}", {
        poste: station,
        debut: formaterHeure(quart.creeLe),
        fin: formaterHeure(jusqua),
        duree,
      })}
      icone={iconeStation(quart.station, ajoutes)}
      retenue={occupe !== undefined}
      onFermer={onFermer}
      pied={
        <>
          <BoutonQuitter disabled={occupe !== undefined} onClick={onFermer} />
          <Bouton
            icone={Printer}
            chargement={occupe === "impression"}
            disabled={occupe !== undefined}
            onClick={() => cloturer("impression")}
          >
            {traduire("Clôturer et imprimer")}
          </Bouton>
          <Bouton
            variante="principal"
            icone={LogOut}
            chargement={occupe === "simple"}
            disabled={occupe !== undefined}
            onClick={() => cloturer("simple")}
          >
            {traduire("Clôturer")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        <IndicateursProduction bilan={bilan} compact />
        {cadence > 0 && (
          <p className="text-petit text-encre-2">
            {traduire("Cadence : {n} articles par heure de service.", { n: cadence })}
          </p>
        )}
        {aPreparer > 0 && (
          <Encart ton="alerte">
            {traduirePluriel(
              aPreparer,
              "{n} bon reste à préparer : il reste à l’écran pour la relève.",
              "{n} bons restent à préparer : ils restent à l’écran pour la relève.",
            )}
          </Encart>
        )}
        <section aria-label={traduire("Articles préparés")}>
          <h3 className="mb-1.5 text-petit font-semibold text-encre-2">{traduire("Articles préparés")}</h3>
          {top.length > 0 ? (
            <ul className="text-sm">
              {top.map((article) => (
                <li key={article.nom} className="flex gap-3 border-trait py-2 not-first:border-t">
                  <span className="chiffres w-9 shrink-0 font-semibold">
                    {texteDecimal(arrondiQuantite(article.qte))}
                  </span>
                  <span className="min-w-0 flex-1 wrap-anywhere">{article.nom}</span>
                  <Montant valeur={article.montant} className="shrink-0 text-encre-2" />
                </li>
              ))}
            </ul>
          ) : (
            <p className="text-petit text-encre-3">
              {traduire("Aucun article marqué prêt pendant ce service.")}
            </p>
          )}
        </section>
        <ChampTexteLong
          libelle={traduire("Note pour le responsable (facultatif)")}
          placeholder={traduire("Rupture, incident, matériel à réparer…")}
          valeur={note}
          onChange={setNote}
          max={500}
        />
      </div>
    </Fenetre>
  );
}
