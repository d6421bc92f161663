/*
 * Watches the guests' orders and calls, and turns each new one into a sound and a notice that
 * leads to the panel. It renders nothing and has to stay mounted to work. The waiting lists come
 * from the same hook as the panel, and useNouveautes picks out the new entries by their id.
 */
import { useMemo } from "react";
import { useLocation, useNavigate } from "react-router";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { nomApresTable } from "@/domain/orders/libellesCommandes";
import {
  type AppelEnCours,
  type DemandeEnCours,
  libellePaiementAppel,
} from "@/domain/service/demandesTables";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { bipAppel } from "@/ui/theme/sons";
import { useNouveautes } from "../useNouveautes";
import { titreAppel } from "./CarteDemandeTable";
import { useDemandesTables } from "./FenetreDemandesTables";

/**
 * Serves both as the target of the notice and as the test for an open panel. The test compares the
 * whole path and query, so "/salle?demandes=1&x=1" would not count as open.
 */
const PANNEAU = "/salle?demandes=1";

function annonce(nouveaute: DemandeEnCours | AppelEnCours): { titre: string; detail: string } {
  if (nouveaute.type === "appel_table")
    return { titre: titreAppel(nouveaute), detail: libellePaiementAppel(nouveaute) };
  // Calls have returned above, so what is left is an order with articles. The number is worked out
  // by quantiteArticles, not taken from the length of the list.
  const n = quantiteArticles(nouveaute.articles);
  return {
    titre: traduire("Commande de la table {table}", { table: nomApresTable(nouveaute.table) }),
    detail: traduirePluriel(n, "{n} article à valider", "{n} articles à valider"),
  };
}

/** Tells the staff what guests send from their table. */
export function VeilleDemandesTables() {
  const naviguer = useNavigate();
  const { pathname, search } = useLocation();
  const { demandes, appels } = useDemandesTables();
  // Keeps the same array until one of the two lists changes; a plain spread would hand
  // useNouveautes a new list at each render.
  const toutes = useMemo(() => [...demandes, ...appels], [demandes, appels]);
  useNouveautes<DemandeEnCours | AppelEnCours>(
    toutes,
    ({ _id }) => _id,
    (nouvelles) => {
      // Stands before the test on the panel, so staff hear a new entry even while the panel is
      // open. It sounds once for a batch, however many entries it holds.
      bipAppel();
      // The panel shows them already, and a notice would cover them.
      if (pathname + search === PANNEAU) return;
      const action = { libelle: traduire("Voir"), onClick: () => naviguer(PANNEAU) };
      for (const nouvelle of nouvelles) {
        const { titre, detail } = annonce(nouvelle);
        notifier(titre, { ton: "info", detail, action });
      }
    },
    true,
  );
  return null;
}
