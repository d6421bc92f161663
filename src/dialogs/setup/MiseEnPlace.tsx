import {
  Camera,
  Circle,
  CircleCheck,
  ImageIcon,
  MapPin,
  Printer,
  ReceiptText,
  UserPlus,
  Wallet,
} from "lucide-react";
import { useStore } from "zustand";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { stockCourant } from "@/domain/stock/niveaux";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes, type Icone } from "@/ui/theme/classes";
import { etatCarte } from "./etatCarte";

interface Etape {
  titre: string;
  detail: string;
  faite: boolean;
  icone: Icone;
  bouton: string;
  rubrique: string;
  action?: string;
}

/** What the first days of an establishment are made of. */
interface Avancement {
  reglages: Pick<Reglages, "fiscalite" | "documents" | "tresorerie">;
  produits: number;
  sansPhoto: number;
  membres: number;
  imprimante: boolean;
}

function etapesMiseEnPlace(avancement: Avancement): Etape[] {
  const { reglages, produits, sansPhoto, membres, imprimante } = avancement;
  const { fiscalite, documents, tresorerie } = reglages;
  return [
    {
      titre: traduire("Adresse et téléphone sur les documents"),
      detail: traduire("En tête des tickets, devis et factures."),
      faite: !!fiscalite.adresse && !!fiscalite.telephone,
      icone: MapPin,
      bouton: traduire("Compléter"),
      rubrique: "etablissement",
      action: "fiche-documents",
    },
    {
      titre: traduire("Logo et couleur de l’établissement"),
      detail: traduire("Tickets, devis et factures à votre image."),
      faite: !!documents.logo,
      icone: ImageIcon,
      bouton: traduire("Personnaliser"),
      rubrique: "etablissement",
      action: "fiche-documents",
    },
    {
      titre: traduire("Articles avec leur photo"),
      detail: sansPhoto
        ? traduirePluriel(sansPhoto, "{n} article sans photo", "{n} articles sans photo")
        : traduire("Toute la carte est illustrée."),
      faite: produits > 0 && !sansPhoto,
      icone: Camera,
      bouton: traduire("Ajouter des photos"),
      rubrique: "menu",
    },
    {
      titre: traduire("Moyens de paiement choisis"),
      detail: traduire("Les tuiles de la fenêtre de paiement, dans votre ordre."),
      faite: !!tresorerie.moyens?.length,
      icone: Wallet,
      bouton: traduire("Régler¦réglage"),
      rubrique: "etablissement",
      action: "fiche-encaissement",
    },
    {
      titre: traduire("Ticket de caisse personnalisé"),
      detail: traduire("Modèle, message de fin, QR code."),
      faite: !!documents.ticket,
      icone: ReceiptText,
      bouton: traduire("Personnaliser"),
      rubrique: "etablissement",
      action: "fiche-documents",
    },
    {
      titre: traduire("Équipe avec ses codes"),
      detail: traduire("Chacun se connecte avec son code : les opérations sont tracées."),
      faite: membres > 1,
      icone: UserPlus,
      bouton: traduire("Ajouter un membre"),
      rubrique: "equipe",
      action: "ajouter",
    },
    {
      titre: traduire("Imprimante de ce poste"),
      detail: imprimante
        ? traduire("Tickets et bons imprimés directement.")
        : traduire("Sans imprimante, les tickets passent par la fenêtre d’impression."),
      faite: imprimante,
      icone: Printer,
      bouton: traduire("Configurer"),
      rubrique: "materiel",
    },
  ];
}

/** How far the establishment is set up, on this device. */
function useAvancement(): Avancement {
  const reglages = useReglagesCourants();
  const donnees = useListes();
  const { actifs, sansPhoto } = etatCarte(donnees.produits, donnees.ruptures, stockCourant(donnees));
  const imprimante = useStore(reglagesMateriel, ({ imprimantes }) => imprimantes.length > 0);
  return {
    reglages,
    produits: actifs,
    sansPhoto,
    membres: donnees.utilisateurs.filter(({ actif }) => actif).length,
    imprimante,
  };
}

interface Proprietes {
  /** To where the establishment is managed. */
  aller: (rubrique: string, action?: string) => void;
  /** Whether the person finds a tab there. */
  trouve: (rubrique: string) => boolean;
}

/** What is left to do before the first sale, and what is done. */
export function MiseEnPlace({ aller, trouve }: Proprietes) {
  const etapes = etapesMiseEnPlace(useAvancement()).filter(({ rubrique }) => trouve(rubrique));
  const total = etapes.length;
  const faites = etapes.filter(({ faite }) => faite).length;
  const titre = traduire("Mise en place");
  return (
    <CadreCarte>
      <EnteteCarte
        titre={titre}
        sousTitre={traduirePluriel(faites, "{n} étape sur {total}", "{n} étapes sur {total}", { total })}
        actions={faites === total && <Pastille ton="succes">{traduire("Terminée¦étapes")}</Pastille>}
      />
      <div
        role="progressbar"
        aria-label={titre}
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={faites}
        className="h-1 bg-surface-3"
      >
        <div
          className="h-full bg-succes transition-[width]"
          style={{ width: `${(faites / Math.max(1, total)) * 100}%` }}
        />
      </div>
      <ul className="divide-y divide-trait">
        {etapes.map(({ titre: etape, detail, faite, icone, bouton, rubrique, action }) => (
          <li key={etape} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-3">
            {faite ? (
              <CircleCheck className="size-5 shrink-0 text-succes" />
            ) : (
              <Circle className="size-5 shrink-0 text-encre-3" />
            )}
            <div className="min-w-0 flex-[1_1_12rem]">
              <p className={classes("text-sm font-medium", faite && "text-encre-3")}>{etape}</p>
              <p className="text-xs leading-4.5 text-encre-3">{detail}</p>
            </div>
            {!faite && (
              <Bouton
                taille="sm"
                icone={icone}
                onClick={() => aller(rubrique, action)}
                className="max-sm:ml-8"
              >
                {bouton}
              </Bouton>
            )}
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}
