/*
 * Shows finished jobs other than washes, latest first, as the same cards as the board. Without a
 * search only the last JOURS days are listed; a search reaches back through all of them. The list
 * is filtered and sorted in full, then handed out progressively.
 */
import { Archive } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { JOUR_MS } from "@/core/settings/jours";
import { comparerTextes } from "@/core/settings/textes";
import { travailCorrespond, travauxEtat } from "@/domain/workshop/travaux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import type { ProprietesOnglet } from "./proprietesOnglet";
import { CarteTravail } from "./TableauAtelier";

const JOURS = 30;

/** Collected or given up these last weeks. */
export function OngletTermines({ recherche, ouvrir }: ProprietesOnglet) {
  const donnees = useListes();
  // Written as ISO text so it can be compared with finiLe as a string, which holds only while both
  // use the same format. At noon, the limit is noon thirty days earlier, not the start of that
  // day.
  const depuis = new Date(useMaintenant(3_600_000) - JOURS * JOUR_MS).toISOString();
  // The filters return new arrays, so sorting in place does not disturb the shared lists.
  const finis = travauxEtat(donnees)
    // Whoever comes back under warranty is looked for among older ones.
    .filter(({ lavage, finiLe }) => !lavage && finiLe && (recherche || finiLe >= depuis))
    .filter((travail) => travailCorrespond(travail, recherche))
    .sort((a, b) => comparerTextes(b.finiLe ?? "", a.finiLe ?? ""));
  const { debut, suite } = useListeProgressive(finis);
  if (!finis.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={Archive}
          titre={
            recherche
              ? traduire("Aucun résultat")
              : traduire("Rien de terminé ces {n} derniers jours", { n: JOURS })
          }
        />
      </CadreCarte>
    );
  return (
    <ul className="grid grid-cols-1 gap-3 sm:grid-cols-2 lg:grid-cols-3">
      {debut.map((travail) => (
        <li key={travail._id}>
          <CarteTravail travail={travail} onOuvrir={(travailId) => ouvrir({ genre: "travail", travailId })} />
        </li>
      ))}
      {suite}
    </ul>
  );
}
