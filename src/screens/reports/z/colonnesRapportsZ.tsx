/*
 * Describes the columns of the Z report table: what each cell shows, what it sorts on and where it
 * goes in the card layout. The caller passes the users, to name who closed, and the set of reports
 * with a duplicate number, to flag them. Amount columns hand over a raw number, and VAT stays
 * undefined for a report that has none. The last column prints and shares through papierRapportZ,
 * without opening the report.
 */
import { Printer } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import type { RapportZ } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { montantSigne } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import { numeroZ, ventesNettesZ } from "@/domain/till/rapportZ";
import { BoutonIcone, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { imprimerRapportZ, lienRapportZ } from "./papierRapportZ";

/**
 * Counted minus expected, summed over the sessions, so a shortage and a surplus offset each other:
 * 10,000 counted for 10,500 expected and 5,200 for 5,000 give -500 + 200 = -300.
 */
const ecartCaisses = ({ sessions }: RapportZ) =>
  sommeDe(sessions, ({ comptees, attendues }) => comptees - attendues);

/** `ecartes`: the reports whose number belongs to another one. */
export const colonnesRapportsZ = (
  utilisateurs: Collections["utilisateurs"],
  ecartes: ReadonlySet<RapportZ>,
): readonly Colonne<RapportZ>[] => [
  {
    cle: "rapport",
    titre: traduire("Rapport"),
    // The badge names the device that made the report, or "?" when the report doesn't carry one.
    cellule: (rapport) => (
      <>
        <span className="chiffres block font-medium">{numeroZ(rapport.numero)}</span>
        <span className="block text-xs font-normal text-encre-3">
          {traduire("Journée du {date}", {
            date: formaterJour(rapport.jour, { day: "numeric", month: "long" }),
          })}
        </span>
        {ecartes.has(rapport) && (
          <Pastille ton="alerte" className="mt-1">
            {traduire("Numéro en double · {appareil}", { appareil: rapport.appareil ?? "?" })}
          </Pastille>
        )}
      </>
    ),
    // Sorts on the raw number and not on the formatted label, so 9 comes before 10.
    tri: ({ numero }) => numero,
    largeur: 12,
  },
  {
    cle: "cloture",
    titre: traduire("Clôturé le"),
    cellule: ({ creeLe, parId }) => joindre(dateHeureCourte(creeLe), nomUtilisateur({ utilisateurs }, parId)),
    carte: "sousTitre",
  },
  {
    cle: "ventes",
    titre: traduire("Ventes"),
    montant: ventesNettesZ,
    largeur: 8,
    carte: "valeur",
  },
  { cle: "tva", titre: traduire("TVA"), montant: ({ tva }) => tva?.montant, largeur: 7, carte: "absente" },
  {
    cle: "ecart",
    titre: traduire("Écart de caisse"),
    cellule: (rapport) => {
      // Without any session there was nothing to count: the cell stays empty instead of claiming
      // that the till is right.
      if (!rapport.sessions.length) return null;
      const ecart = ecartCaisses(rapport);
      return (
        <Pastille ton={tonEcart(ecart)}>{ecart === 0 ? traduire("Juste") : montantSigne(ecart)}</Pastille>
      );
    },
    tri: ecartCaisses,
    largeur: 9,
  },
  {
    cle: "imprimer",
    titre: traduire("Imprimer"),
    // The formatted number goes into both labels, so that icon buttons repeated on every row can
    // be told apart by a screen reader.
    cellule: (rapport) => {
      const numero = numeroZ(rapport.numero);
      return (
        <span className="flex items-center justify-end gap-1">
          <BoutonWhatsApp
            taille="md"
            href={lienRapportZ(rapport)}
            libelle={traduire("Envoyer le {numero} sur WhatsApp", { numero })}
          />
          <BoutonIcone
            icone={Printer}
            libelle={traduire("Réimprimer le {numero}", { numero })}
            onClick={() => imprimerRapportZ(rapport)}
          />
        </span>
      );
    },
    largeur: 7,
    carte: "actions",
  },
];
