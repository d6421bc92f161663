/*
 * Defines the columns of the table of quotes and the cells they share. Each column gives a cell to
 * show and a value to sort by, which often differ, and says what becomes of it when a row is laid
 * out as a card. Some cells render both layouts at once and let the style hide one of them.
 */
import { Building2 } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { type Devis, echeanceDevis, STATUTS_DEVIS } from "@/domain/documents/devis";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import { classes } from "@/ui/theme/classes";

/**
 * Takes the tone and the label from the same entry of `STATUTS_DEVIS`. As it needs just `statut`,
 * it can serve directly as a cell, receiving a whole quote.
 */
export const PastilleDevis = ({ statut }: Pick<Devis, "statut">) => (
  <Pastille point ton={STATUTS_DEVIS[statut].ton}>
    {STATUTS_DEVIS[statut].libelle}
  </Pastille>
);

interface ProprietesValidite {
  devis: Devis;
  aujourdhui: Jour;
}

function Validite({ devis, aujourdhui }: ProprietesValidite) {
  // The remark on the deadline takes precedence; when there is none, the plain expiry date is
  // shown.
  const echeance = echeanceDevis(devis, aujourdhui);
  return (
    <span className={classes(echeance?.urgent && "text-alerte")}>
      {echeance?.texte ?? traduire("valable jusqu’au {date}", { date: dateCourte(devis.valideJusquau) })}
    </span>
  );
}

/**
 * A company gets a building tile and a person an avatar. The detail holds two versions: the
 * subject or the number of lines for the table, the number and the validity for a card, where they
 * have no column.
 */
function Identite({ devis, aujourdhui }: ProprietesValidite) {
  const { client, objet, lignes, numero } = devis;
  return (
    <IdentiteLigne
      image={
        client.entreprise ? (
          <TuileIcone icone={Building2} className="size-8" />
        ) : (
          <AvatarTeinte nom={client.nom} taille="sm" />
        )
      }
      nom={client.entreprise || client.nom}
      detail={
        <>
          <span className="in-data-carte:hidden">
            {objet || traduirePluriel(lignes.length, "{n} ligne", "{n} lignes")}
          </span>
          <span className="hidden in-data-carte:inline">
            {numero} · <Validite devis={devis} aujourdhui={aujourdhui} />
          </span>
        </>
      }
    />
  );
}

/**
 * A function because the validity depends on the day, which the caller provides.
 */
export const colonnesDevis = (aujourdhui: Jour): readonly Colonne<Devis>[] => [
  {
    cle: "numero",
    titre: traduire("Numéro"),
    cellule: ({ numero }) => <span className="chiffres">{numero}</span>,
    tri: ({ numero }) => numero,
    largeur: 7,
    carte: "tableau",
  },
  {
    cle: "client",
    titre: traduire("Client et objet"),
    cellule: (devis) => <Identite devis={devis} aujourdhui={aujourdhui} />,
    // Sorts by the name that is displayed, company first.
    tri: ({ client }) => client.entreprise || client.nom,
    carte: "titre",
  },
  {
    cle: "date",
    titre: traduire("Date"),
    cellule: ({ creeLe }) => dateCourte(jourLocal(creeLe)),
    // Sorts by the full timestamp, so quotes of the same day keep their order in time, which the
    // short date can't express.
    tri: ({ creeLe }) => creeLe,
    largeur: 6,
    carte: "absente",
  },
  {
    cle: "validite",
    titre: traduire("Validité"),
    cellule: (devis) => <Validite devis={devis} aujourdhui={aujourdhui} />,
    // The date is the sort value, as the text shown may be a remark that wouldn't sort in time.
    tri: ({ valideJusquau }) => valideJusquau,
    largeur: 11,
    carte: "tableau",
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    // The status pill is hidden in the table, which has a column for it, and appears under the
    // amount in a card.
    cellule: ({ net, statut }) => (
      <>
        <Montant valeur={net} />
        <span className="hidden in-data-carte:block">
          <PastilleDevis statut={statut} />
        </span>
      </>
    ),
    tri: ({ net }) => net,
    droite: true,
    largeur: 8,
    carte: "valeur",
  },
  {
    cle: "statut",
    titre: traduire("État"),
    cellule: PastilleDevis,
    // Sorts by the translated label, so the order follows the words the user reads.
    tri: ({ statut }) => STATUTS_DEVIS[statut].libelle,
    largeur: 8,
    carte: "tableau",
  },
];
