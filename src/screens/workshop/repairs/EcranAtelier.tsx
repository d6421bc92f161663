/*
 * Shows the workshop's tabs under a search field, and one window at a time on top of them. The
 * state held in fenetre says which window is open; the tabs, the drop-off button and the barcode
 * reader set it through the same ouvrir. The search text is passed down to the tabs, deferred.
 */
import { PackagePlus } from "lucide-react";
import { useDeferredValue, useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { refuserCode } from "@/dialogs/articles/refusArticles";
import { travauxDuCode } from "@/domain/workshop/travaux";
import { Bouton } from "@/ui/blocks/Bouton";
import { EcranOnglets } from "@/ui/blocks/EcranOnglets";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { FENETRES, type FenetreAtelier, FICHES } from "./fenetres";
import { ongletsAtelier } from "./onglets";

/** What clients left to be repaired, cleaned or made, from the drop-off to the day they collect it. */
export function EcranAtelier() {
  const donnees = useListes();
  const { secteur } = useReglagesCourants();
  // Read again each minute, so the day handed to the tabs moves on past midnight on a screen left
  // open.
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const [recherche, setRecherche] = useState("");
  // The field shows each keystroke at once, while the tabs filter on this copy, which may lag
  // behind under load.
  const cherche = useDeferredValue(recherche);
  const [fenetre, ouvrir] = useState<FenetreAtelier>();

  /** The label on an object opens its job, whichever tab shows. */
  const scanner = (code: string) => {
    // Read from the store at the moment of the scan. Only the first two matches matter: none
    // refuses the code, one opens that job, two or more ask which object it is.
    const [travail, autre] = travauxDuCode(donneesLocales.getState(), code);
    if (!travail) return refuserCode(code);
    bipLecteur("ok");
    ouvrir(autre ? { genre: "memeNumero", code } : { genre: "travail", travailId: travail._id });
  };
  useCodesLus(scanner);

  return (
    <EcranOnglets
      titre={traduire("Atelier")}
      aide={traduire("Dépôts, devis, travaux et retraits")}
      actions={
        <>
          <ChampRecherche
            valeur={recherche}
            onChange={setRecherche}
            placeholder={traduire("N°, client, téléphone, objet")}
            className="min-w-0 flex-1 sm:w-72"
          />
          <Bouton variante="principal" icone={PackagePlus} onClick={() => ouvrir({ genre: "saisie" })}>
            {traduire("Nouveau dépôt")}
          </Bouton>
        </>
      }
      libelle={traduire("Rubriques de l’atelier")}
      onglets={ongletsAtelier({ donnees, secteur, aujourdhui })}
      avec={{ ouvrir, recherche: cherche }}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
    </EcranOnglets>
  );
}
