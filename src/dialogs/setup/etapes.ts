/*
 * Builds the ordered list of setup steps from a snapshot of the establishment. Each step carries
 * its wording, whether it is done, and the tab and action that its button opens. The function
 * reads no store itself: the caller passes current figures and calls again when they change, so a
 * step can become undone, for instance when the last product goes.
 */
import { Camera, ImageIcon, MapPin, PackagePlus, Printer, ReceiptText, UserPlus, Wallet } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { Icone } from "@/ui/theme/classes";

interface Etape {
  /**
   * Also the React key of the row in MiseEnPlace, so two steps can't share a title.
   */
  titre: string;
  detail: string;
  faite: boolean;
  icone: Icone;
  bouton: string;
  rubrique: string;
  /** What the tab starts with: a form, or the field that is missing. */
  action?: string;
}

/** What the first days of an establishment are made of. */
export interface Avancement {
  reglages: Pick<Reglages, "fiscalite" | "documents" | "tresorerie">;
  /**
   * Number of active products. At 0 the photo step is left out altogether.
   */
  produits: number;
  sansPhoto: number;
  /**
   * Active users. One alone leaves the team step undone; it takes a second to complete it.
   */
  membres: number;
  imprimante: boolean;
}

/**
 * Called only once there are products: with none, sansPhoto would be 0 too and the step would pass
 * for done.
 */
const photos = (sansPhoto: number): Etape => ({
  titre: traduire("Articles avec leur photo"),
  detail: sansPhoto
    ? traduirePluriel(sansPhoto, "{n} article sans photo", "{n} articles sans photo")
    : traduire("Tous les articles ont leur photo."),
  faite: !sansPhoto,
  icone: Camera,
  bouton: traduire("Ajouter des photos"),
  rubrique: "menu",
});

/**
 * The order of the array is the order on screen. There are seven steps without products and eight
 * with them, the photos coming fourth.
 */
export function etapesMiseEnPlace(avancement: Avancement): Etape[] {
  const { reglages, produits, sansPhoto, membres, imprimante } = avancement;
  // These settings may be partly filled. The address step needs both fields and points to the
  // first one missing: without an address it opens "fiche-adresse", even if the telephone is
  // missing too. An absent list of payment methods and an empty one both count as not chosen.
  const { fiscalite, documents, tresorerie } = reglages;
  return [
    {
      titre: traduire("Articles à vendre"),
      detail: produits
        ? compterArticles(produits)
        : traduire("Entrez-les un par un avec leur prix, ou tous à la fois depuis un fichier."),
      faite: produits > 0,
      icone: PackagePlus,
      bouton: traduire("Entrer les articles"),
      rubrique: "menu",
    },
    {
      titre: traduire("Adresse et téléphone sur les documents"),
      detail: traduire("En tête des tickets, devis et factures."),
      faite: !!fiscalite.adresse && !!fiscalite.telephone,
      icone: MapPin,
      bouton: traduire("Compléter"),
      rubrique: "etablissement",
      action: fiscalite.adresse ? "fiche-telephone" : "fiche-adresse",
    },
    {
      titre: traduire("Logo et couleur de l’établissement"),
      detail: traduire("Tickets, devis et factures à votre image."),
      faite: !!documents.logo,
      icone: ImageIcon,
      bouton: traduire("Personnaliser"),
      rubrique: "etablissement",
      action: "fiche-logo",
    },
    ...(produits ? [photos(sansPhoto)] : []),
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
      action: "fiche-ticket",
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
