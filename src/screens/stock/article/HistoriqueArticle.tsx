/*
 * Lists the latest events of an article, with what each one changed in its stock. The entries
 * arrive already sorted, so this part only cuts, formats and colours them.
 */
import { useMemo } from "react";
import type { Article } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { classes } from "@/ui/theme/classes";
import { quantiteSignee } from "../log/journalStock";
import { historiqueArticle } from "./historique";

/**
 * The cut comes after the full history is built and sorted, so it keeps the newest entries.
 */
const ENTREES_MONTREES = 25;

export function HistoriqueArticle({ article }: { article: Article }) {
  const donnees = useListes();
  // Decides on which day a sale made around midnight is counted.
  const fuseau = fuseauEtablissement();
  // Going through all the lists is costly, so the result is kept until the article, the data or
  // the time zone changes.
  const entrees = useMemo(
    () => historiqueArticle(article, donnees, fuseau).slice(0, ENTREES_MONTREES),
    [article, donnees, fuseau],
  );
  if (!entrees.length)
    return <p className="text-petit text-encre-3">{traduire("Aucun mouvement pour l'instant.")}</p>;
  // A count has no change and therefore shows no figure, whereas a change of 0 would still show.
  // Only gains are coloured.
  return (
    <ul className="divide-y divide-trait">
      {entrees.map(({ cle, le, libelle, detail, change }) => (
        <li key={cle} className="flex items-baseline gap-4 py-2.5">
          <span className="min-w-0 flex-1">
            <span className="block font-medium">{libelle}</span>
            <span className="block text-xs leading-4.5 wrap-anywhere text-encre-3">
              {joindre(formaterDate(le, { day: "numeric", month: "long" }), detail)}
            </span>
          </span>
          {change !== undefined && (
            <span className={classes("chiffres font-semibold", change > 0 && "text-succes")}>
              {quantiteSignee(change)}
            </span>
          )}
        </li>
      ))}
    </ul>
  );
}
