/*
 * Shows the dialog in which a cashier sets a cart aside for a customer, as a pickup, a delivery or
 * a reservation held until a due date. The dialog component owns all the form state; the two field
 * groups below it hold none and only report edits through the setters they receive. The chosen
 * form decides which group is shown, which validity rule applies and which optional keys go into
 * the order. On submit the order is built from that state and handed to the caller, which does the
 * actual saving.
 */
import { PackageCheck, Store, Truck } from "lucide-react";
import { useState } from "react";
import type { CommandeClient } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { heureLocaleVersIso, jourLocal } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { decalerJour } from "@/core/settings/jours";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { ChampsClient, clientSaisi, livrable, type SaisieClient } from "@/dialogs/customers/ChampsClient";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { useFormulaire } from "@/ui/forms/useFormulaire";

/**
 * The third form exists only in this dialog: on submit "cote" is sent as mode "retrait", and the
 * presence of a due date sets it apart from an ordinary pickup.
 */
type Forme = "retrait" | "livraison" | "cote";

/** What the cashier asks to set aside. */
export type SaisieCommandeClient = Pick<CommandeClient, "mode" | "client" | "heure" | "echeance" | "note"> & {
  /** Deposit to take now. */
  acompte?: number;
};

/**
 * In days from today. It equals the two-week shortcut offered under the due date, so the initial
 * value matches one of the quick choices.
 */
const ECHEANCE_DEFAUT = 14;

/** Round amounts that people pay as a deposit. */
const acomptesProposes = (total: number): { part: number; montant: number }[] =>
  [25, 30, 50].map((part) => ({ part, montant: Math.ceil((total * part) / 10_000) * 100 }));

interface Proprietes {
  /** What the cart will cost. */
  total: number;
  /**
   * Only seeds the name and phone when the dialog mounts; a later change of this prop does not
   * overwrite what was typed. When absent, both fields start empty.
   */
  clientVente?: Pick<ClientDeCompte, "nom" | "telephone">;
  /** A failure keeps the dialog open. */
  onValider: (saisie: SaisieCommandeClient) => unknown;
  onFermer: () => void;
}

/** Sets a cart aside: to be picked up, delivered, or kept until it is paid. */
export function DialogueCommandeClient({ total, clientVente, onValider, onFermer }: Proprietes) {
  // Recomputed on each render, while the day fields keep the value taken at mount. If midnight
  // passes with the dialog open, an untouched pickup day falls before today and the form becomes
  // invalid until a new day is picked.
  const aujourdhui = jourLocal(maintenantServeur());
  const { occupe, ecrire } = useEcriture();
  const [forme, setForme] = useState<Forme>("retrait");
  const [client, setClient] = useState<SaisieClient>({
    nom: clientVente?.nom ?? "",
    telephone: clientVente?.telephone ?? "",
    adresse: "",
  });
  const [jour, setJour] = useState(aujourdhui);
  const [heure, setHeure] = useState("");
  const [echeance, setEcheance] = useState(() => decalerJour(aujourdhui, ECHEANCE_DEFAUT));
  // Kept as text so that an empty field stays distinct from a typed zero; it is converted to a
  // number below.
  const [acompte, setAcompte] = useState("");
  const [note, setNote] = useState("");

  const cote = forme === "cote";
  const livraison = forme === "livraison";
  // Empty or unparsable text counts as no deposit, since Number("") is 0 and NaN falls back to 0.
  const verse = Number(acompte) || 0;
  const nomme = client.nom.trim() !== "";
  // The three rules are all evaluated, then the current form picks one. Days are compared as text,
  // which follows calendar order for year-month-day strings; a cleared due date is "" and sorts
  // before today, so it blocks submission. Only a reservation needs a phone number here and caps
  // the deposit at the total: with a total of 10000, 10000 passes and 10001 does not.
  const valide = {
    retrait: nomme && jour >= aujourdhui,
    livraison: livrable(client) && jour >= aujourdhui,
    cote: nomme && client.telephone.trim() !== "" && echeance >= aujourdhui && verse <= total,
  }[forme];

  // The order is built inside the callback given to ecrire, and the caller's result is returned
  // through it. The busy flag from the same hook drives the button's loading state.
  const valider = () =>
    ecrire(() => {
      // A pickup for today with no time typed sends no "heure" at all. Another day without a time
      // must still carry its date, so it is sent as 00:00 of that day in the shop's time zone;
      // tomorrow with an empty time thus becomes tomorrow at midnight. The reservation form drops
      // any day or time left over from another choice. The conditional spreads leave unused keys
      // out instead of sending them empty.
      const avecHeure = !cote && (heure !== "" || jour !== aujourdhui);
      return onValider({
        mode: livraison ? "livraison" : "retrait",
        client: clientSaisi(client, livraison),
        ...(avecHeure && { heure: heureLocaleVersIso(jour, heure || "00:00", fuseauEtablissement()) }),
        ...(cote && { echeance }),
        ...(cote && verse > 0 && { acompte: verse }),
        ...(note.trim() && { note: note.trim() }),
      });
    });

  // One validity flag and one action feed both the form and the footer button, which sits outside
  // the form element and so needs its own props.
  const { formulaire, bouton } = useFormulaire(valide, valider);

  const montant = formaterMontant(total);
  // The button says what will happen: a reservation with a deposit shows the amount to collect,
  // and one without says so.
  const libelleValider = () => {
    if (!cote) return traduire("Mettre de côté pour ce client");
    if (!verse) return traduire("Réserver sans acompte");
    return `${traduire("Réserver et encaisser l’acompte")} · ${formaterMontant(verse)}`;
  };

  return (
    <Fenetre
      taille="xl"
      titre={cote ? traduire("Mise de côté") : traduire("Commande d’un client")}
      description={
        cote
          ? traduire(
              "Les articles ({montant}) sont réservés pour ce client jusqu’à l’échéance ; il verse des acomptes, puis les emporte une fois soldés.",
              { montant },
            )
          : traduire(
              "Le panier ({montant}) est mis de côté pour ce client : préparez-le, prévenez-le, encaissez au retrait ou à la livraison.",
              { montant },
            )
      }
      icone={PackageCheck}
      onFermer={onFermer}
      pied={
        <Bouton {...bouton} variante="principal" taille="lg" chargement={occupe} className="grow">
          {libelleValider()}
        </Bouton>
      }
    >
      <form {...formulaire} className="flex flex-col gap-4">
        <GroupeChoix<Forme>
          libelle={traduire("Retrait, livraison ou mise de côté")}
          valeur={forme}
          onChoisir={setForme}
          className="sm:grid-cols-3"
          options={[
            { id: "retrait", libelle: traduire("Retrait en boutique"), icone: Store },
            { id: "livraison", libelle: traduire("Livraison"), icone: Truck },
            { id: "cote", libelle: traduire("Mise de côté avec acompte"), icone: PackageCheck },
          ]}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampsClient
            valeur={client}
            onChange={setClient}
            livraison={livraison}
            libelleTelephone={forme === "retrait" ? traduire("Téléphone (pour le prévenir)") : undefined}
            aideTelephone={cote ? traduire("Pour le reçu et les relances par WhatsApp.") : undefined}
          />
        </div>
        {cote ? (
          <ChampsMiseDeCote {...{ total, echeance, setEcheance, acompte, setAcompte }} />
        ) : (
          <ChampsRendezVous {...{ livraison, jour, setJour, heure, setHeure }} />
        )}
        <Champ libelle={traduire("Note")}>
          <Saisie
            placeholder={
              cote
                ? traduire("Ex. : à retoucher, essayage samedi")
                : traduire("Ex. : payé par MoMo, sac de 25 kg")
            }
            value={note}
            onChange={({ target }) => setNote(target.value)}
          />
        </Champ>
      </form>
    </Fenetre>
  );
}

interface ProprietesMiseDeCote {
  total: number;
  echeance: string;
  /**
   * May receive "" when the date input is cleared; the parent's validity rule then refuses the
   * form.
   */
  setEcheance: (jour: string) => void;
  acompte: string;
  setAcompte: (montant: string) => void;
}

/**
 * Shortcut deposits are rounded up to the next hundred: for a total of 12500, 25% is 3125 and is
 * offered as 3200. Their values are written as plain digits because the parent parses the same
 * text with Number. A deposit above the total shows a warning here, while the parent's rule is
 * what blocks submission.
 */
function ChampsMiseDeCote({ total, echeance, setEcheance, acompte, setAcompte }: ProprietesMiseDeCote) {
  const aujourdhui = jourLocal(maintenantServeur());
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <div>
        <Champ libelle={traduire("À solder avant le")}>
          <Saisie
            type="date"
            min={aujourdhui}
            value={echeance}
            onChange={({ target }) => setEcheance(target.value)}
          />
        </Champ>
        <ChoixRapides
          className="mt-2"
          actif={echeance}
          onChoisir={setEcheance}
          options={[
            { libelle: traduire("1 semaine"), valeur: decalerJour(aujourdhui, 7) },
            { libelle: traduire("2 semaines"), valeur: decalerJour(aujourdhui, 14) },
            { libelle: traduire("1 mois"), valeur: decalerJour(aujourdhui, 30) },
          ]}
        />
      </div>
      <div>
        <Champ
          libelle={traduire("Acompte versé maintenant")}
          aide={
            Number(acompte) > total && (
              <span className="text-danger">{traduire("L’acompte dépasse le total.")}</span>
            )
          }
        >
          <SaisieMontant valeur={acompte} onChange={setAcompte} />
        </Champ>
        <ChoixRapides
          className="mt-2"
          actif={acompte}
          onChoisir={setAcompte}
          options={acomptesProposes(total).map((propose) => ({
            libelle: `${formaterPourcentage(propose.part)} · ${formaterMontant(propose.montant)}`,
            valeur: `${propose.montant}`,
          }))}
        />
      </div>
    </div>
  );
}

interface ProprietesRendezVous {
  livraison: boolean;
  jour: string;
  setJour: (jour: string) => void;
  /**
   * "" means that no time was requested.
   */
  heure: string;
  setHeure: (heure: string) => void;
}

/**
 * Clearing the day falls back to today, so the parent never holds an empty day, which would
 * otherwise be invalid. The time may be cleared freely because it is optional. The delivery flag
 * changes only the label of the day field.
 */
function ChampsRendezVous({ livraison, jour, setJour, heure, setHeure }: ProprietesRendezVous) {
  const aujourdhui = jourLocal(maintenantServeur());
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <div>
        <Champ libelle={livraison ? traduire("Jour de livraison") : traduire("Jour du retrait")}>
          <Saisie
            type="date"
            min={aujourdhui}
            value={jour}
            onChange={({ target }) => setJour(target.value || aujourdhui)}
          />
        </Champ>
        <ChoixRapides
          className="mt-2"
          actif={jour}
          onChoisir={setJour}
          options={[
            { libelle: traduire("Aujourd’hui"), valeur: aujourdhui },
            { libelle: traduire("Demain"), valeur: decalerJour(aujourdhui, 1) },
          ]}
        />
      </div>
      <Champ libelle={traduire("Heure souhaitée")} aide={traduire("Facultatif.")}>
        <Saisie type="time" value={heure} onChange={({ target }) => setHeure(target.value)} />
      </Champ>
    </div>
  );
}
