/*
 * Sums up as four rows whether the period is ready to hand over: the balance of the ledger lines,
 * the two sides of the balance sheet, the points still open and the history held on the device. A
 * row gets a tone worked out from the books or the settings, and the tone picks its icon and
 * colour. The card changes nothing itself; its button calls `onVerifier` and leaves the move to
 * the parent.
 */
import { CircleCheck, Info, ListChecks, TriangleAlert } from "lucide-react";
import type { ReactNode } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joursHistorique } from "@/core/settings/reglagesEtablissement";
import { estEquilibree } from "@/domain/accounting/synthese";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import type { Comptes } from "../comptes";

/**
 * `as const` keeps the keys literal, and `ton` is typed from them: a new tone is added here first,
 * and a misspelt one fails to compile.
 */
const SIGNES = {
  succes: { icone: CircleCheck, classe: "text-succes" },
  info: { icone: Info, classe: "text-info" },
  alerte: { icone: TriangleAlert, classe: "text-alerte" },
} as const;

interface ProprietesPoint {
  ton: keyof typeof SIGNES;
  titre: string;
  detail: string;
  /**
   * May also be `false`, which React renders as nothing. That is why the caller tests `aVerifier >
   * 0`: a bare `aVerifier &&` would print a 0 in the row.
   */
  action?: ReactNode;
}

function PointControle({ ton, titre, detail, action }: ProprietesPoint) {
  // Renamed with a capital because JSX takes a lowercase tag for an HTML element.
  const { icone: Symbole, classe } = SIGNES[ton];
  return (
    <li className="flex items-start gap-3 px-4 py-3">
      <Symbole className={`mt-0.5 size-4.5 shrink-0 ${classe}`} />
      <div className="min-w-0 flex-1">
        <p className="text-sm font-medium">{titre}</p>
        <p className="text-xs text-encre-3">{detail}</p>
      </div>
      {action}
    </li>
  );
}

interface Proprietes {
  comptes: Comptes;
  onVerifier: () => void;
}

/** What has to hold before the period goes to the accountant. */
export function CarteControles({ comptes: { lignes, bilan, points }, onVerifier }: Proprietes) {
  // The order matters: assets come first, liabilities second. They are compared with `===`, so a
  // difference of a single unit already turns the row to an alert.
  const [actif, passif] = bilan.totaux;
  // Counted by the same rule as the number on the "verifier" tab, so that the two agree; a change
  // to one has to be made to the other.
  const aVerifier = points.filter(({ ton }) => ton === "alerte").length;
  // Null means that the whole history is here. A number of days gives the tone "info", not
  // "alerte", since a shorter history is no error in the books.
  const jours = joursHistorique();
  const equilibree = estEquilibree(lignes);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={ListChecks}
        titre={traduire("Contrôles")}
        sousTitre={traduire("Avant de remettre la période au comptable")}
      />
      <ul className="divide-y divide-trait">
        <PointControle
          ton={equilibree ? "succes" : "alerte"}
          titre={equilibree ? traduire("Balance équilibrée") : traduire("Balance déséquilibrée")}
          detail={traduire("Total des débits égal au total des crédits")}
        />
        <PointControle
          ton={actif === passif ? "succes" : "alerte"}
          titre={actif === passif ? traduire("Bilan équilibré") : traduire("Bilan déséquilibré")}
          detail={traduire("Actif égal au passif : {montant}", { montant: montantDansPhrase(actif) })}
        />
        <PointControle
          ton={aVerifier ? "alerte" : "succes"}
          titre={
            aVerifier
              ? traduirePluriel(aVerifier, "{n} point à vérifier", "{n} points à vérifier")
              : traduire("Aucun point à vérifier")
          }
          detail={traduire("Livraisons sans facture, dépenses sans compte, caisse créditrice…")}
          action={
            aVerifier > 0 && (
              <Bouton taille="sm" variante="fantome" onClick={onVerifier}>
                {traduire("Voir")}
              </Bouton>
            )
          }
        />
        <PointControle
          ton={jours === null ? "succes" : "info"}
          titre={
            jours === null
              ? traduire("Tout l’historique sur cet appareil")
              : traduire("Historique de {n} jours sur cet appareil", { n: jours })
          }
          detail={
            jours === null
              ? traduire("Les écritures couvrent toute l’activité.")
              : traduire("L’espace en ligne ou l’ordinateur du bureau couvrent l’exercice entier.")
          }
        />
      </ul>
    </CadreCarte>
  );
}
