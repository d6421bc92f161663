/*
 * Sums up a client's account in four tiles: balance, credit limit, spending and last visit. It
 * derives everything from its props and holds no state. Two findings shape the tiles: how far the
 * limit is exceeded, and whether the purchases on the device reach back to the client's creation.
 */
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate, formaterDateSerie, ilYA } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import type { ActiviteClient } from "@/domain/customers/activiteClients";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { depassement } from "@/domain/customers/situationsClients";
import { Indicateur } from "@/ui/blocks/Indicateur";

const jourMois = (instant: string) => formaterDate(instant, { day: "numeric", month: "long" });

interface Proprietes {
  compte: CompteClient;
  /**
   * Undefined when there is no activity to show, in which case purchases and spending count as
   * zero.
   */
  activite: ActiviteClient | undefined;
  /** From when on the device has all purchases. */
  depuisAchats: string | undefined;
  visite: string | undefined;
  /**
   * Passed in and not read here, so the age of the last visit is measured from the caller's clock.
   */
  maintenant: number;
}

/** What a client owes, may owe, has spent, and when they came. */
export function ChiffresClient({ compte, activite, depuisAchats, visite, maintenant }: Proprietes) {
  const { du, depuis, client } = compte;
  // Used both as a yes or no and as the amount shown, so zero has to mean that the limit is
  // respected.
  const exces = depassement(compte);
  const { achats = 0, depense = 0 } = activite ?? {};
  // A client created in January on a device holding purchases from March onwards is incomplete:
  // earlier purchases may exist elsewhere. The two instants are compared as strings, which
  // requires a format that sorts by time.
  const incomplet = depuisAchats !== undefined && client.creeLe < depuisAchats;
  // False when the history is complete, and the spending tile then carries no start date.
  const depuisLe = incomplet && traduire("depuis le {date}", { date: jourMois(depuisAchats) });
  // A balance of -3,000 reads as 3,000 in the client's favour, because the label carries the sign.
  // An insurer is tested before the limit, so it shows as unlimited whatever limit is stored, and
  // a limit of zero reads as no credit. The average basket is rounded, 10,000 over 3 purchases
  // giving 3,333, and is computed only with at least one purchase, which avoids a division by
  // zero. The first visit is hidden for an incomplete history, since the earliest known purchase
  // may not be the first.
  return (
    <div className="grid grid-cols-2 gap-2 sm:grid-cols-4">
      <Indicateur
        accent={du > 0 && !exces}
        libelle={du < 0 ? traduire("À son crédit") : traduire("Doit")}
        valeur={formaterMontant(Math.abs(du))}
        detail={
          depuis
            ? traduire("depuis le {date}", { date: jourMois(depuis) })
            : du === 0
              ? traduire("Ardoise à jour")
              : traduire("Carte prépayée, acompte ou avoir")
        }
        className={exces ? "border-danger/50" : undefined}
      />
      <Indicateur
        libelle={traduire("Plafond")}
        valeur={
          client.assureur
            ? traduire("Sans limite")
            : client.plafond
              ? formaterMontant(client.plafond)
              : traduire("Aucun crédit")
        }
        detail={
          exces > 0 && (
            <span className="text-danger">
              {traduire("Dépassé de {montant}", { montant: formaterMontant(exces) })}
            </span>
          )
        }
      />
      <Indicateur
        libelle={traduire("Dépensé")}
        valeur={formaterMontant(depense)}
        detail={
          achats > 0
            ? joindre(
                traduirePluriel(achats, "{n} achat", "{n} achats"),
                traduire("panier moyen {montant}", {
                  montant: formaterMontant(Math.round(depense / achats)),
                }),
                depuisLe,
              )
            : joindre(traduire("Aucun achat rattaché"), depuisLe)
        }
      />
      <Indicateur
        libelle={traduire("Dernière visite")}
        valeur={visite ? ilYA(visite, maintenant) : "—"}
        detail={
          activite &&
          !incomplet &&
          traduire("première le {date}", { date: formaterDateSerie(activite.premiere) })
        }
      />
    </div>
  );
}
