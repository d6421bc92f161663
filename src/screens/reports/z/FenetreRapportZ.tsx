/*
 * Shows one filed Z report in a side panel: number, period and closer in the header, the figures
 * in the body, WhatsApp and printing in the footer. It keeps no state of its own: the report comes
 * from the caller, and closing goes back through onFermer. Both footer actions build their paper
 * from that same report object, so what is sent matches what is on screen.
 */
import { FileCheck2, Info, Printer } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import type { RapportZ } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { numeroZ } from "@/domain/till/rapportZ";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { DetailRapportZ } from "./DetailRapportZ";
import { imprimerRapportZ, lienRapportZ } from "./papierRapportZ";

export function FenetreRapportZ({ rapport, onFermer }: { rapport: RapportZ; onFermer: () => void }) {
  const { depuis, creeLe, parId, numero, ouvertes } = rapport;
  // The report stores just the id of whoever closed the day; the name is looked up in the current
  // lists at each render.
  const nom = nomUtilisateur(useListes(), parId);
  // Printing from here leaves out the second argument of imprimerRapportZ, whose default marks the
  // paper as a duplicate. The note about open sales appears from one open sale up, with the count
  // choosing singular or plural.
  return (
    <Fenetre
      forme="panneau"
      icone={FileCheck2}
      titre={traduire("Rapport {numero}", { numero: numeroZ(numero) })}
      description={traduire("Du {debut} au {fin} · clôturé par {nom}", {
        debut: dateHeureCourte(depuis),
        fin: dateHeureCourte(creeLe),
        nom,
      })}
      onFermer={onFermer}
      pied={
        <>
          <BoutonWhatsApp taille="md" href={lienRapportZ(rapport)}>
            {traduire("Envoyer sur WhatsApp")}
          </BoutonWhatsApp>
          <Bouton variante="principal" icone={Printer} onClick={() => imprimerRapportZ(rapport)}>
            {traduire("Réimprimer (duplicata)")}
          </Bouton>
        </>
      }
    >
      <DetailRapportZ rapport={rapport} />
      {ouvertes.nombre > 0 && (
        <p className="mt-5 flex items-start gap-2 text-xs leading-4.5 text-encre-3">
          <Info className="mt-px size-4 shrink-0" />
          {traduirePluriel(
            ouvertes.nombre,
            "{n} vente encore ouverte à la clôture ({montant}).",
            "{n} ventes encore ouvertes à la clôture ({montant}).",
            { montant: montantDansPhrase(ouvertes.montant) },
          )}
        </p>
      )}
    </Fenetre>
  );
}
