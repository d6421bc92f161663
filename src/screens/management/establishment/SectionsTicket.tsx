/*
 * Draws the sections of the receipt form: model, header, closing message, QR code, and what
 * belongs to one kind of business. The sections share one form, read from it the values they
 * depend on and write their changes back to it; none of them saves. The model ties them together:
 * left undefined it follows the establishment's trade, and once resolved by `useModele` it sets
 * the default thanks and decides which last section appears, if one does.
 */
import { ImageIcon, Scissors, ShoppingBasket, Utensils } from "lucide-react";
import { maintenantServeur } from "@/core/device/horloge";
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
import { ChampImageDocument } from "@/dialogs/documents/ChampImageDocument";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { ValeursTicket } from "./formulaireTicket";

/**
 * `SectionModele` looks up each key of `MODELES_TICKET` here, so a model added there needs its
 * icon here too.
 */
const ICONES_MODELES_TICKET = { restaurant: Utensils, commerce: ShoppingBasket, services: Scissors };

/**
 * Ready-made captions for the QR code. The translated text itself goes into the form, so a caption
 * already chosen doesn't change with the language.
 */
const LEGENDES: readonly string[] = [
  traduire("Donnez-nous votre avis"),
  traduire("Suivez-nous"),
  traduire("Commandez sur WhatsApp"),
  traduire("Notre carte en ligne"),
];
/**
 * Rates in percent. Their order is also the order in which chosen rates are stored, and the grid
 * of buttons has four columns to match.
 */
const POURBOIRES = [5, 10, 15, 20];

/**
 * Handed to each section with the same form, so a choice made in one shows in the others: picking
 * a model changes the placeholder of the closing message at once.
 */
export interface ProprietesTicket {
  de: Formulaire<ValeursTicket>;
}

/** The model that prints: the chosen one, or the one of the trade. */
export const useModele = ({ de }: ProprietesTicket): ModeleTicket => {
  const { secteur } = useReglagesCourants();
  // `undefined` means that the owner chose nothing, not that a value is lacking: such a receipt
  // changes model when the establishment changes trade.
  return useValeurs(de, ({ modele }) => modele) ?? modeleTicketParSecteur(secteur);
};

/**
 * Label and value are the same text, so a quick choice puts in the field exactly what its button
 * says.
 */
const enOptions = (textes: readonly string[]) => textes.map((texte) => ({ libelle: texte, valeur: texte }));

export function SectionModele({ de }: ProprietesTicket) {
  const { secteur } = useReglagesCourants();
  // The trade's model, needed apart from the selected one: it carries the badge, and choosing it
  // clears the choice instead of storing it. If the trade gives "restaurant", picking "commerce"
  // stores "commerce", and picking "restaurant" afterwards stores `undefined`, so the receipt
  // follows the trade again.
  const propre = modeleTicketParSecteur(secteur);
  // `Object.keys` returns plain strings, hence the cast. The order of the table is the order of
  // the choices on screen.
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

export function SectionEntete({ de }: ProprietesTicket) {
  // `image` is the picture itself, which quotes and invoices use as well; `logo` only says whether
  // it heads the receipt.
  const image = useValeurs(de, (valeurs) => valeurs.image);
  // The switch for this shows only while there is an image. Removing the image leaves the value
  // alone, so a new one finds the switch as it was.
  const logo = useValeurs(de, (valeurs) => valeurs.logo);
  return (
    <SectionFormulaire titre={traduire("En-tête")}>
      <ChampImageDocument
        sorte="logo"
        libelle={traduire("Logo")}
        aide={traduire("PNG ou JPEG, de préférence sur fond transparent. Réduit automatiquement.")}
        icone={ImageIcon}
        valeur={image}
        onChange={(choisie) => de.changer({ image: choisie })}
      />
      {image && (
        <InterrupteurAide
          titre={traduire("Logo en tête du ticket")}
          aide={traduire("Celui de vos devis et factures, imprimé en noir et blanc.")}
          actif={logo}
          onChange={(actif) => de.changer({ logo: actif })}
        />
      )}
    </SectionFormulaire>
  );
}

export function SectionMessage({ de }: ProprietesTicket) {
  // Taken from the resolved model, so the help and the placeholder name the thanks of the model on
  // screen, even one not saved yet.
  const merci = MERCI_PAR_MODELE[useModele({ de })];
  const message = useValeurs(de, (valeurs) => valeurs.message);
  // The calendar day by the server's clock, not by the device's. It is the earliest end date that
  // can be chosen, and it gives the year for the default one: typing an occasional message on
  // 2027-03-05 with no end date sets 2027-12-31. A date already there is kept, also when the text
  // is changed or emptied.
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
                  jusquau: de.etat.getState().valeurs.jusquau || `${Number(aujourdhui.slice(0, 4))}-12-31`,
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

export function SectionQr({ de }: ProprietesTicket) {
  // Read here only to tell the quick choices which caption is in use; the field below follows the
  // form by itself. A quick choice replaces the whole caption and leaves the link as it is.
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
export function SectionSelonModele({ de }: ProprietesTicket) {
  // The three hooks come before the first `return`: React needs them called in the same order at
  // each render, whichever model is chosen.
  const modele = useModele({ de });
  // The chosen rates, as a list of percentages; an empty one leaves the four buttons unpressed.
  const pourboire = useValeurs(de, (valeurs) => valeurs.pourboire);
  const serviceNonCompris = useValeurs(de, (valeurs) => valeurs.serviceNonCompris);
  // Pressing a rate flips that rate and keeps the others: the filter holds a rate when "already
  // chosen" and "just pressed" differ. From [15], pressing 5 gives [5, 15], and pressing 5 again
  // gives [15]. As the filter runs over `POURBOIRES`, the result stays in ascending order whatever
  // the order of the presses, and a stored rate that isn't among the four goes at the first press.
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
  // The remaining model has nothing of its own to set. Changing model writes only `modele`, so
  // tips or exchange terms entered before stay in the form while their section is hidden.
  if (modele !== "commerce") return null;
  // Here the button's label is shorter than what it writes: "Échange sous 7 jours" fills in the
  // full sentence, replacing whatever the field held.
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
