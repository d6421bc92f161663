/*
 * Shows a side panel for editing what receipts and bills contain, with a live sample beside the
 * fields. The sections come from `SectionsTicket` and share one form with the preview defined
 * here. `documentsSaisis` turns form values back into documents settings, both for saving and for
 * the sample, so the two use the same conversion. Saving hands the writer a function to apply to
 * the current documents, then notifies and closes.
 */
import { ReceiptText } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ApercuTicket } from "@/dialogs/documents/ApercuTicket";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Onglets } from "@/ui/blocks/Onglets";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerDocumentsGestion } from "@/writers/settings/gestionReglages";
import { documentsSaisis, valeursTicket, verifierTicket } from "./formulaireTicket";
import {
  type ProprietesTicket,
  SectionEntete,
  SectionMessage,
  SectionModele,
  SectionQr,
  SectionSelonModele,
  useModele,
} from "./SectionsTicket";
import { ticketDemo } from "./ticketDemo";

/** What customers take away: receipts and bills, as they will be printed on every device. */
export function FenetreSaisieTicket({ onFermer }: { onFermer: () => void }) {
  const { documents } = useReglagesCourants();
  const formulaire = useFormulaire({
    // Takes the whole documents settings, not just their ticket part, as the counterpart of
    // `documentsSaisis`, whose result is merged at that same level.
    depart: () => valeursTicket(documents),
    verifier: verifierTicket,
    enregistrer: async (valeurs, _, avant) => {
      // Built from the earlier and the entered values, both converted the same way. The result is
      // a function that carries the edit and still needs documents to be applied to.
      const changer = reporter<object>(documentsSaisis(avant), documentsSaisis(valeurs));
      // The edit is applied to the documents the writer passes in, not to the `documents` read
      // when this panel rendered. If the write rejects, the two steps below are skipped and the
      // panel is not closed.
      await enregistrerDocumentsGestion((actuels) => ({ ...changer(actuels) }), auteurCourant());
      notifier(traduire("Ticket de caisse enregistré"), {
        detail: traduire("Les prochains tickets le reprennent."),
      });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={ReceiptText}
      titre={traduire("Ticket de caisse")}
      description={traduire("Ce que le client emporte : à votre image, avec le mot du moment.")}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <div className="flex flex-col gap-6 lg:flex-row">
        <CadreFormulaire de={formulaire} className="min-w-0 flex-1">
          <SectionModele de={formulaire} />
          <SectionEntete de={formulaire} />
          <SectionMessage de={formulaire} />
          <SectionQr de={formulaire} />
          <SectionSelonModele de={formulaire} />
        </CadreFormulaire>
        <Apercu de={formulaire} />
      </div>
    </Fenetre>
  );
}

/**
 * Builds the sample from unsaved entries and current settings. The choice between receipt and bill
 * is offered for the restaurant template alone and is local to the preview, so it is not part of
 * what gets saved.
 */
function Apercu({ de }: ProprietesTicket) {
  const reglages = useReglagesCourants();
  const caissier = useUtilisateur()?.nom ?? "";
  // Lets the fields render first and the sample follow in a lower-priority render, so rebuilding
  // it does not hold up typing.
  const saisies = useDeferredValue(useValeurs(de, (valeurs) => valeurs));
  const modele = useModele({ de });
  const [vue, setVue] = useState<"ticket" | "addition">("ticket");
  // Set once on mount. A fresh timestamp at each render would change a dependency of the `useMemo`
  // below and rebuild the sample every time.
  const [creeLe] = useState(() => new Date(maintenantServeur()).toISOString());
  const addition = vue === "addition";
  const blocs = useMemo(() => {
    // The order of the spreads matters. The stored logo is blanked first, so it appears in the
    // sample only if the entered values bring one; without that step, a logo left out of the
    // entries would still show through from the saved settings.
    const documents = { ...reglages.documents, logo: undefined, ...documentsSaisis(saisies) };
    return ticketDemo({ ...reglages, documents }, { caissier, addition, creeLe });
  }, [reglages, saisies, caissier, addition, creeLe]);
  return (
    <div className="flex flex-col items-center gap-3 lg:sticky lg:top-0 lg:self-start">
      <div className="flex min-h-12 w-full items-center justify-between gap-3">
        <h3 className="text-xs font-semibold tracking-wider text-encre-2 uppercase">{traduire("Aperçu")}</h3>
        {modele === "restaurant" && (
          <Onglets
            libelle={traduire("Aperçu")}
            valeur={vue}
            onChange={setVue}
            options={[
              { id: "ticket", libelle: traduire("Ticket") },
              { id: "addition", libelle: traduire("Addition") },
            ]}
          />
        )}
      </div>
      <ApercuTicket blocs={blocs} />
    </div>
  );
}
