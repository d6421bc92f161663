import { ScrollText } from "lucide-react";
import { useMemo, useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Audit } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure } from "@/core/settings/dates";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { type EvenementJournal, evenementJournal } from "./evenementsJournal";
import { detailEvenementJournal } from "./texteJournal";

const DERNIERS = 300;

interface Ligne extends EvenementJournal {
  audit: Audit;
  detail: string;
  nom: string;
  auteur: Utilisateur | undefined;
}

/** The newest entries first, in words. */
export function lignesJournal(listes: Collections, filtre: string): Ligne[] {
  const cherche = filtre.trim().toLowerCase();
  return listes.audits
    .slice(-DERNIERS)
    .reverse()
    .map((audit) => ({
      ...evenementJournal(audit.action),
      audit,
      detail: detailEvenementJournal(listes, audit),
      nom: nomUtilisateur(listes, audit.parId),
      auteur: indexerParId(listes.utilisateurs).get(audit.parId),
    }))
    .filter(({ libelle, detail, nom }) => `${libelle} ${detail} ${nom}`.toLowerCase().includes(cherche));
}

const COLONNES: readonly Colonne<Ligne>[] = [
  {
    cle: "date",
    titre: traduire("Date"),
    largeur: 6,
    carte: "valeur",
    cellule: ({ audit: { creeLe } }) => (
      <span className="chiffres block leading-4.5">
        {formaterHeure(creeLe)}
        <span className="block text-xs text-encre-3">
          {formaterDate(creeLe, { day: "numeric", month: "short" })}
        </span>
      </span>
    ),
  },
  {
    cle: "personne",
    titre: traduire("Personne"),
    largeur: 12,
    carte: "sousTitre",
    cellule: ({ nom, auteur }) => (
      <span className="flex min-w-0 items-center gap-2">
        {auteur && <AvatarRole nom={nom} role={auteur.role} taille="xs" />}
        <span className="min-w-0 truncate">{nom}</span>
      </span>
    ),
  },
  {
    cle: "action",
    titre: traduire("Action"),
    largeur: 15,
    carte: "titre",
    cellule: ({ libelle, icone, ton }) => (
      <Pastille ton={ton} icone={icone}>
        <span className="truncate">{libelle}</span>
      </Pastille>
    ),
  },
  { cle: "detail", titre: traduire("Détail"), cellule: ({ detail }) => detail },
  {
    cle: "appareil",
    titre: traduire("Appareil"),
    largeur: 9,
    carte: "absente",
    cellule: ({ audit: { appareil } }) =>
      appareil && <span className="font-mono text-xs">{traduire(appareil)}</span>,
  },
];

const cleLigne = ({ audit }: Ligne) => audit._id;

export function OngletJournal() {
  const listes = useListes();
  const [filtre, setFiltre] = useState("");
  const lignes = useMemo(() => lignesJournal(listes, filtre), [listes, filtre]);
  return (
    <CadreCarte className="overflow-clip">
      <Tableau
        libelle={traduire("Journal d'activité")}
        outils={{
          recherche: {
            valeur: filtre,
            onChange: setFiltre,
            placeholder: traduire("Filtrer par action, personne, détail"),
          },
          actions: (
            <span className="text-xs text-encre-3 max-sm:hidden">
              {traduire("Les 300 derniers événements")}
            </span>
          ),
        }}
        colonnes={COLONNES}
        lignes={lignes}
        cle={cleLigne}
        vide={
          <EtatVide
            icone={ScrollText}
            titre={
              filtre ? traduire("Aucun événement correspondant") : traduire("Aucune activité enregistrée")
            }
          />
        }
      />
    </CadreCarte>
  );
}
