/*
 * Sums up the stored receipt settings, with the model's name and the closing message for the
 * current day, and opens the window where they are changed. Unlike the form cards, it takes no
 * form and reads the saved settings directly.
 */
import { useState } from "react";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { citer } from "@/core/settings/textes";
import { MODELES_TICKET, messageTicket, reglagesTicket } from "@/devices/tickets/reglagesTicket";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { FenetreSaisieTicket } from "./FenetreSaisieTicket";

export function CarteTicket() {
  const { documents, secteur } = useReglagesCourants();
  // The resulting `modele` must be a key of MODELES_TICKET, since its label is read below without
  // a fallback.
  const ticket = reglagesTicket(documents.ticket, secteur);
  const aujourdhui = jourLocal(useMaintenant(60_000));
  // The window is mounted only while this is true, so closing it drops its local state.
  const [ouvert, setOuvert] = useState(false);
  return (
    <CadreCarte id="fiche-ticket" className="scroll-mt-14">
      <EnteteCarte
        titre={traduire("Ticket de caisse")}
        sousTitre={traduire("Modèle selon l’activité, logo, message de fin, QR code")}
        actions={<Bouton onClick={() => setOuvert(true)}>{traduire("Personnaliser")}</Bouton>}
      />
      <p className="p-4 text-petit">
        {traduire("Modèle : {modele}", { modele: MODELES_TICKET[ticket.modele].libelle })}
        <span className="mt-0.5 block text-encre-3">{citer(messageTicket(ticket, aujourdhui))}</span>
      </p>
      {ouvert && <FenetreSaisieTicket onFermer={() => setOuvert(false)} />}
    </CadreCarte>
  );
}
