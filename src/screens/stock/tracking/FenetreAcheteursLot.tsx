/*
 * Lists the sales traced to one lot of an article, with a link to phone each buyer whose number is
 * known. Customer accounts are indexed once, then serve both to name the buyers while the lot is
 * traced and to find their numbers while the rows are drawn. When the history kept is limited, a
 * notice goes above the list, since older sales may be missing from it. With no sale found, an
 * empty state takes the list's place.
 */
import { Phone, Users } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterNombre } from "@/core/settings/nombres";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, telephoneInternational } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { tracerLot } from "@/domain/stock/lots";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { TAILLES_BOUTON } from "@/ui/theme/classes";
import { nomArticle } from "../log/journalStock";

/**
 * The lot number is given together with its article because the trace needs both.
 */
interface Proprietes {
  articleId: string;
  lot: string;
  onFermer: () => void;
}

/** Who bought from a lot, to call them. */
export function FenetreAcheteursLot({ articleId, lot, onFermer }: Proprietes) {
  const donnees = useListes();
  // Keyed by customer id, the same id that the sales carry.
  const comptes = comptesClients(donnees);
  // The callback turns a customer id into a name. An id without an account gives "?", so the sale
  // stays in the list even when its buyer can't be named.
  const ventes = tracerLot(articleId, lot, donnees, (id) => comptes.get(id)?.client.nom ?? "?");
  return (
    <Fenetre
      forme="panneau"
      icone={Users}
      titre={traduire("Acheteurs du lot {lot}", { lot })}
      description={nomArticle(donnees.articles, articleId)}
      onFermer={onFermer}
    >
      {/* Somebody who isn't called may go on taking it. */}
      {joursHistorique() !== null && <AvisHistorique />}
      {ventes.length ? (
        <ul className="divide-y divide-trait">
          {ventes.map(({ date, qte, produit, client, clientId, ticket }, rang) => {
            // A sale may have no customer, and a customer may have no number. Either way this is
            // undefined and the row is drawn without its call button.
            const telephone = comptes.get(clientId ?? "")?.client.telephone;
            // The rank in the key tells apart two sales that carry the same date, which the date
            // alone would not.
            return (
              <li key={`${date} ${rang}`} className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5">
                <span className="min-w-0 flex-1">
                  <span className="block font-medium wrap-anywhere">
                    {joindre(`${formaterNombre(qte)} × ${produit}`, client)}
                  </span>
                  <span className="chiffres text-xs text-encre-3">
                    {joindre(
                      formaterDate(date, {
                        day: "numeric",
                        month: "short",
                        hour: "2-digit",
                        minute: "2-digit",
                      }),
                      ticket,
                    )}
                  </span>
                </span>
                {telephone && (
                  <a
                    href={`tel:+${telephoneInternational(telephone)}`}
                    className={`bouton bouton-secondaire ${TAILLES_BOUTON.md}`}
                  >
                    <Phone className="size-4" />
                    {formaterTelephone(telephone)}
                  </a>
                )}
              </li>
            );
          })}
        </ul>
      ) : (
        <EtatVide icone={Users} titre={traduire("Aucune vente de ce lot n’est enregistrée.")} />
      )}
    </Fenetre>
  );
}
