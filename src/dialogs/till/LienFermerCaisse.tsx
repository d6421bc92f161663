/*
 * Offers a link to the till page with the session's id in the address, labelled with the first
 * word of the cashier's name, when the current role may close somebody else's till.
 */
import { LockKeyhole } from "lucide-react";
import { fermeCaisseAutrui } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Session } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { premierMot } from "@/core/settings/textes";
import { LienBouton } from "@/ui/blocks/LienBouton";

/** The way to count and close a till that somebody left open, for those who may. */
export function LienFermerCaisse({ session }: { session: Session }) {
  // The role and the lists are read before the right is tested, so the hooks run in the same order
  // whatever the role.
  const permis = fermeCaisseAutrui(useRole());
  const nom = nomUtilisateur(useListes(), session.caissierId);
  return (
    permis && (
      <LienBouton to={`/caisse?session=${session._id}`} icone={LockKeyhole} className="mt-2 mr-2 max-w-full">
        <span className="truncate">{traduire("Fermer la caisse de {nom}", { nom: premierMot(nom) })}</span>
      </LienBouton>
    )
  );
}
