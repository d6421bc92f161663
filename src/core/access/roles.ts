import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";

/** Who sees costs, margins and stock values. */
export const voitCouts = (role: string | null | undefined): boolean =>
  estResponsable(role) || role === "comptable";

/** Badge of each role. The light tints are for the dark theme; on light surfaces the text is the same hue, darkened. */
export const STYLES_ROLES: Readonly<Record<Role, string>> = {
  proprietaire: "bg-encre/10 ring-encre/30 text-encre",
  gerant: "bg-[#E2B355]/15 ring-[#E2B355]/30 text-[#7A5310] sombre:text-[#F0C46C]",
  caissier: "bg-[#3987e5]/15 ring-[#3987e5]/30 text-[#1D5CA8] sombre:text-[#8DBBF2]",
  serveur: "bg-[#199e70]/15 ring-[#199e70]/30 text-[#0F6447] sombre:text-[#5FD3A6]",
  comptable: "bg-[#9085e9]/15 ring-[#9085e9]/30 text-[#5546C0] sombre:text-[#B9B1F5]",
  barman: "bg-[#d55181]/15 ring-[#d55181]/30 text-[#A62A59] sombre:text-[#F095B6]",
  cuisinier: "bg-[#d95926]/15 ring-[#d95926]/30 text-[#A13C12] sombre:text-[#F59B72]",
};

export const nomUtilisateur = (
  { utilisateurs }: { utilisateurs: readonly Utilisateur[] },
  id: string | undefined,
): string => indexerParId(utilisateurs).get(id ?? "")?.nom ?? traduire("Inconnu");
