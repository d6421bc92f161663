/*
 * Lists the jobs that share a scanned number, and opens the one picked. The screen sends the code
 * here when it matches more than one job, and ouvrir then replaces this window with the job's own.
 */
import { Tag } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { travauxDuCode } from "@/domain/workshop/travaux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { SuiteAtelier } from "./fenetres";
import { CarteTravail } from "./TableauAtelier";

/** Two counters out of touch gave one number to two objects: whoever holds one knows whose it is. */
export function FenetreMemeNumero({ code, ouvrir, onFermer }: { code: string } & SuiteAtelier) {
  // Looked up again from the current lists, so the choices follow the data while the window is
  // open.
  const travaux = travauxDuCode(useListes(), code);
  return (
    <Fenetre
      titre={travaux[0]?.numero ?? ""}
      description={traduire("Plusieurs dépôts portent ce numéro : choisissez celui de l’objet.")}
      icone={Tag}
      onFermer={onFermer}
    >
      <ul className="flex flex-col gap-2">
        {travaux.map((travail) => (
          <li key={travail._id}>
            <CarteTravail
              travail={travail}
              onOuvrir={(travailId) => ouvrir({ genre: "travail", travailId })}
            />
          </li>
        ))}
      </ul>
    </Fenetre>
  );
}
