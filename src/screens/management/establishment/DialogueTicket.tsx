/*
 * Shows a side panel where the content of receipts and bills is edited beside a live preview. One
 * form object, started from the stored ticket settings, is passed as `de` to the sections and the
 * preview; they read its fields with `useValeurs`, and the sections write partial changes back
 * with `de.changer`, so typed values live in one place. The template in force steers the rest: it
 * picks the default closing message, the last section and whether the preview has tabs. Saving
 * writes the change, then notifies, then closes the panel.
 */
import { ReceiptText, Scissors, ShoppingBasket, Utensils } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useStore } from "zustand";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterPourcentage } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  MERCI_PAR_MODELE,
  MESSAGES_MOMENT,
  MODELES_TICKET,
  type ModeleTicket,
  modeleTicketParSecteur,
} from "@/devices/tickets/reglagesTicket";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { CadreFormulaire, ChampDe, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { Champ } from "@/ui/forms/Champ";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { ChoixRapides, InterrupteurAide, SaisieTexte, SectionFormulaire } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerDocumentsGestion } from "@/writers/catalogue/gestionEtablissement";
import { ApercuTicket } from "./ApercuTicket";
import { ticketSaisi, type ValeursTicket, valeursTicket, verifierTicket } from "./formulaireTicket";
import { ticketDemo } from "./ticketDemo";

/**
 * Keyed by the same ids as `MODELES_TICKET`, because `SectionModele` looks up both with one id. A
 * new template needs an icon here too, or that lookup stops type-checking.
 */
const ICONES_MODELES_TICKET = { restaurant: Utensils, commerce: ShoppingBasket, services: Scissors };

/**
 * Translated when the module loads, not on each render. A quick choice puts the translated
 * sentence itself in the caption field, not a key that could be translated again later.
 */
const LEGENDES: readonly string[] = [
  traduire("Donnez-nous votre avis"),
  traduire("Suivez-nous"),
  traduire("Commandez sur WhatsApp"),
  traduire("Notre carte en ligne"),
];
/**
 * Tip rates in percent, in the order of their buttons. The toggle in `SectionSelonModele` rebuilds
 * the selection by filtering this list, so a stored rate that is missing here has no button and
 * drops out of the selection at the next click.
 */
const POURBOIRES = [5, 10, 15, 20];

/**
 * The sections receive the form rather than its values, so each one can read just the fields it
 * needs and write to the same state as the others.
 */
interface ProprietesTicket {
  de: Formulaire<ValeursTicket>;
}

/**
 * Gives the template in force: the one chosen in the form, or else the one matching the business
 * sector. An undefined `modele` is a normal state that means "follow the sector", so read the
 * template through this hook and not straight from the form.
 */
const useModele = ({ de }: ProprietesTicket): ModeleTicket => {
  const { secteur } = useReglagesCourants();
  return useValeurs(de, ({ modele }) => modele) ?? modeleTicketParSecteur(secteur);
};

/**
 * Label and value are the same text, so a quick choice fills the field with exactly what it shows.
 */
const enOptions = (textes: readonly string[]) => textes.map((texte) => ({ libelle: texte, valeur: texte }));

/** What customers take away: receipts and bills, as they will be printed on every device. */
export function DialogueTicket({ onFermer }: { onFermer: () => void }) {
  const { documents } = useReglagesCourants();
  const formulaire = useFormulaire({
    depart: () => valeursTicket(documents.ticket),
    verifier: verifierTicket,
    // The order matters: if the write rejects, the function stops at the `await`, so no success
    // message appears and the panel is not closed over the entries.
    enregistrer: async (valeurs, _, avant) => {
      // Puts the earlier and the entered values through `ticketSaisi` and under the same `ticket`
      // key, so `reporter` receives two objects shaped like the documents settings and not like
      // the form fields.
      const groupe = (saisies: ValeursTicket): Record<string, unknown> => ({ ticket: ticketSaisi(saisies) });
      await enregistrerDocumentsGestion(reporter(groupe(avant), groupe(valeurs)), auteurCourant());
      notifier(traduire("Ticket de caisse enregistré"), {
        detail: traduire("Les prochains tickets et additions le reprennent."),
      });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={ReceiptText}
      titre={traduire("Ticket de caisse et addition")}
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
 * Draws a sample from the unsaved entries laid over the current settings. Only the restaurant
 * template offers the tabs that switch between receipt and bill.
 */
function Apercu({ de }: ProprietesTicket) {
  const reglages = useReglagesCourants();
  // With no user in the session the name becomes an empty string, so the sample can still be
  // built.
  const caissier = useStore(sessionUtilisateur, (session) => session.utilisateur?.nom ?? "");
  // Keeps typing responsive: React updates the fields first and lets the preview catch up in a
  // lower-priority render. `modele` just below is not deferred, so the tabs appear or vanish
  // without that delay.
  const saisies = useDeferredValue(useValeurs(de, (valeurs) => valeurs));
  const modele = useModele({ de });
  const [vue, setVue] = useState<"ticket" | "addition">("ticket");
  // The lazy initialiser reads the clock once, on mount. Reading it on each render would produce a
  // new string every time, and the `useMemo` below would then rebuild the sample at every render.
  const [creeLe] = useState(() => new Date(maintenantServeur()).toISOString());
  const addition = vue === "addition";
  const blocs = useMemo(() => {
    // The entered ticket replaces the stored one as a whole, while the other documents settings
    // stay as saved. Both spreads create new objects, so previewing does not alter the shared
    // settings.
    const documents = { ...reglages.documents, ticket: ticketSaisi(saisies) };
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

/**
 * Picking the template that matches the sector stores undefined instead of its id. For example, if
 * the sector maps to `commerce`, picking `services` sets `modele` to "services", and picking
 * `commerce` afterwards sets it back to undefined, so the ticket follows the sector again if that
 * changes.
 */
function SectionModele({ de }: ProprietesTicket) {
  const { secteur } = useReglagesCourants();
  // Depends on the sector alone, so the badge stays on the matching template even while another
  // one is selected.
  const propre = modeleTicketParSecteur(secteur);
  // `Object.keys` is typed as `string[]`, hence the cast. The tiles follow the order in which the
  // templates are declared.
  const modeles = Object.keys(MODELES_TICKET) as ModeleTicket[];
  return (
    <SectionFormulaire titre={traduire("Modèle¦ticket")}>
      <GroupeChoix
        libelle={traduire("Modèle du ticket")}
        className="sm:grid-cols-3"
        valeur={useModele({ de })}
        onChoisir={(modele) => de.changer({ modele: modele === propre ? undefined : modele })}
        options={modeles.map((id) => ({
          id,
          icone: ICONES_MODELES_TICKET[id],
          libelle: MODELES_TICKET[id].libelle,
          detail: (
            <>
              {MODELES_TICKET[id].description}
              {id === propre && (
                <span className="mt-1.5 block">
                  <Pastille ton="laiton">{traduire("Selon votre activité")}</Pastille>
                </span>
              )}
            </>
          ),
        }))}
      />
    </SectionFormulaire>
  );
}

function SectionEntete({ de }: ProprietesTicket) {
  const { documents } = useReglagesCourants();
  const actif = useValeurs(de, ({ logo }) => logo);
  // Without a logo in the documents settings there is nothing to switch on. This return must stay
  // below the hooks, since React needs them to run in the same order at each render.
  if (!documents.logo) return null;
  return (
    <SectionFormulaire titre={traduire("En-tête")}>
      <InterrupteurAide
        titre={traduire("Logo en tête du ticket")}
        aide={traduire("Celui de vos devis et factures, imprimé en noir et blanc.")}
        actif={actif}
        onChange={(logo) => de.changer({ logo })}
      />
    </SectionFormulaire>
  );
}

/**
 * Edits a usual message and a temporary one with an end date. Typing in the temporary message also
 * fills an empty end date with the last day of the current year, built from the first four
 * characters of `aujourdhui` plus `-12-31`; a date already entered is kept. The handler reads that
 * date from the form store at the moment of typing.
 */
function SectionMessage({ de }: ProprietesTicket) {
  // Used as hint and placeholder, never written into the field: an empty message stays empty in
  // the form, and the text offered here changes with the template.
  const merci = MERCI_PAR_MODELE[useModele({ de })];
  const message = useValeurs(de, (valeurs) => valeurs.message);
  // Serves as the earliest day on offer and as the source of the default year, so it has to begin
  // with the four-digit year.
  const aujourdhui = jourLocal(maintenantServeur());
  return (
    <SectionFormulaire titre={traduire("Message de fin")}>
      <ChampDe
        de={de}
        nom="message"
        libelle={traduire("Message habituel")}
        aide={traduire("Vide : « {defaut} »", { defaut: merci })}
      >
        {(champ) => <SaisieTexte {...champ} maxLength={120} placeholder={merci} />}
      </ChampDe>
      <ChoixRapides
        options={enOptions(MESSAGES_MOMENT)}
        actif={message}
        onChoisir={(choisi) => de.changer({ message: choisi })}
      />
      <div className="grid gap-4 sm:grid-cols-[1fr_11rem]">
        <ChampDe
          de={de}
          nom="moment"
          libelle={traduire("Message du moment")}
          aide={traduire(
            "Fêtes, promotion, événement : il remplace le message habituel jusqu’à la date choisie.",
          )}
        >
          {({ valeur }) => (
            <SaisieTexte
              valeur={valeur}
              onChange={(moment) =>
                de.changer({
                  moment,
                  jusquau: de.etat.getState().valeurs.jusquau || `${aujourdhui.slice(0, 4)}-12-31`,
                })
              }
              maxLength={120}
              placeholder={traduire("Ex. : Joyeux Noël et bonne année !")}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="jusquau" libelle={traduire("Jusqu’au")}>
          {(champ) => <SaisieJour {...champ} min={aujourdhui} />}
        </ChampDe>
      </div>
    </SectionFormulaire>
  );
}

/**
 * Link and caption are separate fields: a quick choice replaces the caption and leaves the link
 * untouched.
 */
function SectionQr({ de }: ProprietesTicket) {
  const legende = useValeurs(de, (valeurs) => valeurs.legende);
  return (
    <SectionFormulaire titre={traduire("QR code")}>
      <ChampDe
        de={de}
        nom="lien"
        libelle={traduire("Lien")}
        aide={traduire("Page d’avis, réseau social, WhatsApp, carte en ligne…")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            inputMode="url"
            autoCapitalize="none"
            spellCheck={false}
            maxLength={300}
            placeholder="https://"
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom="legende" libelle={traduire("Légende")}>
        {(champ) => (
          <SaisieTexte {...champ} maxLength={60} placeholder={traduire("Ex. : Donnez-nous votre avis")} />
        )}
      </ChampDe>
      <ChoixRapides
        options={enOptions(LEGENDES)}
        actif={legende}
        onChoisir={(choisie) => de.changer({ legende: choisie })}
      />
    </SectionFormulaire>
  );
}

/** What only one kind of business prints. */
function SectionSelonModele({ de }: ProprietesTicket) {
  // The template selects one of three outcomes: bill options for `restaurant`, exchange terms for
  // `commerce`, nothing otherwise. The hooks all run before the first return, whichever outcome
  // applies.
  const modele = useModele({ de });
  // A click toggles one rate by keeping each `p` for which "already selected" differs from "just
  // clicked". With 5 and 15 selected, clicking 10 keeps 5, 10 and 15 and leaves out 20; clicking
  // 10 again gives 5 and 15. Since `POURBOIRES` is what gets filtered, the result stays in
  // ascending order without duplicates.
  const pourboire = useValeurs(de, (valeurs) => valeurs.pourboire);
  const serviceNonCompris = useValeurs(de, (valeurs) => valeurs.serviceNonCompris);
  if (modele === "restaurant")
    return (
      <SectionFormulaire titre={traduire("Addition")}>
        <Champ
          groupe
          libelle={traduire("Pourboires suggérés")}
          aide={traduire("Calculés sur le reste à payer et imprimés sous le total de l’addition.")}
        >
          <div className="grid grid-cols-4 gap-2">
            {POURBOIRES.map((taux) => (
              <button
                key={taux}
                type="button"
                aria-pressed={pourboire.includes(taux)}
                onClick={() =>
                  de.changer({
                    pourboire: POURBOIRES.filter((p) => pourboire.includes(p) !== (p === taux)),
                  })
                }
                className="choix chiffres h-11"
              >
                {formaterPourcentage(taux)}
              </button>
            ))}
          </div>
        </Champ>
        <InterrupteurAide
          titre={traduire("« Service non compris »")}
          actif={serviceNonCompris}
          onChange={(actif) => de.changer({ serviceNonCompris: actif })}
        />
      </SectionFormulaire>
    );
  // The `services` template has no options of its own. Changing template writes `modele` alone, so
  // this component does not clear what was entered for another one.
  if (modele !== "commerce") return null;
  return (
    <SectionFormulaire titre={traduire("Boutique")}>
      <ChampDe
        de={de}
        nom="echange"
        libelle={traduire("Conditions d’échange")}
        aide={traduire("Imprimées en bas du ticket.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={160}
            placeholder={traduire("Ex. : Échange sous 7 jours sur présentation de ce ticket.")}
          />
        )}
      </ChampDe>
      <ChoixRapides
        options={[
          {
            libelle: traduire("Échange sous 7 jours"),
            valeur: traduire("Échange sous 7 jours sur présentation de ce ticket."),
          },
        ]}
        onChoisir={(echange) => de.changer({ echange })}
      />
    </SectionFormulaire>
  );
}
