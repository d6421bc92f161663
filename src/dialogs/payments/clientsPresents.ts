import { aDroit } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { type SejourPresent, sejoursPresents } from "@/domain/bookings/sejoursPresents";

/** Guests on whose bill somebody of that role may put a sale. */
export const clientsPresents = (donnees: Collections, role: string | undefined): readonly SejourPresent[] =>
  reglagesEtablissement(donnees.parametres[0]).modules.includes("hebergement") &&
  aDroit(role, "commande.encaisser")
    ? sejoursPresents(donnees)
    : [];
