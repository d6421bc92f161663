/*
 * Offers to charge a percentage of the bill to an insurer. A first component settles with a cheap
 * test whether any client insures others, and only then mounts the part that reads the accounts.
 * That part shows one of three things: the share already applied, a button, or the entry form. The
 * form keeps what is typed in its own state and hands over one complete share when submitted. The
 * applied share itself belongs to the parent, which returns it through `applique` and drops it
 * when `onRetirer` is called.
 */
import { HeartPulse } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import type { TiersPayant } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { lireDecimalSaisi } from "@/core/settings/nombres";
import { memeNom } from "@/core/settings/textes";
import { type CompteClient, clientsDebiteurs } from "@/domain/customers/comptesClients";
import { assuresConnus } from "@/domain/customers/patients";
import { Bouton } from "@/ui/blocks/Bouton";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { Saisie } from "@/ui/forms/Saisie";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { partPriseEnCharge } from "./formulaireEncaissement";

/**
 * The share together with the id of the account that bears it. The id is what finds the insurer's
 * name again once the share is applied.
 */
interface PartAppliquee extends TiersPayant {
  assureurId: string;
}

interface Proprietes {
  /** The bill: its prescription names the patient. */
  commandeId: string;
  /** Amount that the rate applies to. */
  base: number;
  /**
   * While this is set, the panel shows the applied share and neither the button nor the form.
   */
  applique?: PartAppliquee;
  /**
   * `part` is the amount already worked out from the base and the rate, so the caller receives it
   * with the terms that produced it.
   */
  onAppliquer: (part: PartAppliquee & { part: number }) => void;
  onRetirer: () => void;
}

/**
 * Tests only that insurer terms exist, and asks so little of its argument that it serves both
 * client lists.
 */
const estAssureur = ({ assureur }: { assureur?: unknown }): boolean => !!assureur;

/** An insurer takes on part of the bill. Most shops have none: the accounts of all clients aren't read to know it. */
export function PanneauTiersPayant(proprietes: Proprietes) {
  // The selector returns a boolean, so a change to the clients redraws this component only when
  // the answer itself flips.
  const possible = useStore(
    donneesLocales,
    ({ clients, fichesClients }) => clients.some(estAssureur) || fichesClients.some(estAssureur),
  );
  return possible ? <PartAssureur {...proprietes} /> : null;
}

function PartAssureur({ commandeId, base, applique, onAppliquer, onRetirer }: Proprietes) {
  // The filter stays outside the selector: it builds a new array at each call, which zustand,
  // comparing results by identity, would take for a change every time.
  const assureurs = useStore(donneesLocales, clientsDebiteurs).filter(({ client }) => client.assureur);
  const [ouvert, setOuvert] = useState(false);
  // Without an insurer to choose or a positive amount to apply a rate to, nothing shows. The
  // return comes after the hooks because React needs the same hooks called at every render.
  if (!assureurs.length || base <= 0) return null;

  // The amount shown is recomputed from the base and rate kept in the share, not from the current
  // `base`, so it matches the terms that were applied.
  if (applique) {
    // If the insurer is no longer in the list the name is left blank, while the rate and amount
    // still show.
    const assureur = assureurs.find(({ client }) => client._id === applique.assureurId)?.client.nom ?? "";
    return (
      <div className="flex items-center gap-2.5 rounded-xl border border-info/30 bg-info/5 p-3.5">
        <HeartPulse className="size-4 text-info" />
        <span className="min-w-0 flex-1 text-petit leading-5">
          <span className="block font-semibold wrap-anywhere">{assureur}</span>
          <span className="chiffres block text-encre-2">
            {traduire("{taux} % · {montant}", {
              taux: applique.taux,
              montant: formaterMontant(partPriseEnCharge(applique.base, applique.taux)),
            })}
          </span>
        </span>
        <Bouton variante="fantome" taille="sm" onClick={onRetirer} className="-mr-1.5">
          {traduire("Retirer")}
        </Bouton>
      </div>
    );
  }
  if (!ouvert)
    return (
      <Bouton icone={HeartPulse} onClick={() => setOuvert(true)} className="w-full">
        {traduire("Tiers payant")}
      </Bouton>
    );
  return (
    <SaisieTiersPayant
      commandeId={commandeId}
      base={base}
      assureurs={assureurs}
      onAnnuler={() => setOuvert(false)}
      onAppliquer={(part) => {
        // The form must be closed here: `ouvert` outlives the display of the applied share, so
        // removing that share later would otherwise bring back the open form instead of the
        // button.
        setOuvert(false);
        onAppliquer(part);
      }}
    />
  );
}

/** On a phone the button that applies the share would stay under the one that takes the whole bill. */
const montrerEntier = (formulaire: HTMLElement | null): void =>
  formulaire?.scrollIntoView({ block: "nearest" });

interface ProprietesSaisie extends Pick<Proprietes, "commandeId" | "base" | "onAppliquer"> {
  assureurs: readonly CompteClient[];
  onAnnuler: () => void;
}

/**
 * The entry form, mounted only while open. Its fields take their starting values once, at
 * mounting, so cancelling discards what was typed and opening again starts afresh from the
 * prescription.
 */
function SaisieTiersPayant({ commandeId, base, assureurs, onAnnuler, onAppliquer }: ProprietesSaisie) {
  const connus = assuresConnus(useListes());
  // Gives the insurer's usual rate as text for the field, so 80 becomes "80". An unknown insurer
  // or a missing rate leaves the field blank.
  const tauxDe = (id: string) =>
    String(assureurs.find(({ client }) => client._id === id)?.client.assureur?.taux ?? "");
  // Runs once and reads the store without subscribing, so a later change to the prescriptions
  // can't overwrite what the cashier is typing. The patient named on this order's prescription is
  // looked up among the people already known as insured, to prefill their card.
  const [depart] = useState(() => {
    const { ordonnances } = donneesLocales.getState();
    const nom = ordonnances.find((ordonnance) => ordonnance.commandeId === commandeId)?.patient.nom ?? "";
    return { nom, carte: connus.find(({ libelle }) => memeNom(libelle, nom))?.contenu };
  });
  // Returns an id only if that insurer is still in the list. A remembered insurer that has since
  // left it gives undefined, as does a missing card.
  const assureurDe = (part?: { assureurId: string }) =>
    assureurs.find(({ client }) => client._id === part?.assureurId)?.client._id;
  // The insurer of the patient's known card comes first, then the first of the list. It is worked
  // out at each render, but only the first result counts, as a starting value.
  const premier = assureurDe(depart.carte) ?? assureurs[0]?.client._id ?? "";
  const [assureurId, setAssureurId] = useState(premier);
  const [taux, setTaux] = useState(() => tauxDe(premier));
  const [assure, setAssure] = useState(depart.nom);
  const [carte, setCarte] = useState(depart.carte?.carte ?? "");
  const [employeur, setEmployeur] = useState(depart.carte?.employeur ?? "");
  // Insurer and rate must change together. The new insurer's rate replaces any rate typed by hand,
  // so a manual rate has to be entered after the insurer is chosen.
  const changerAssureur = (id: string) => {
    setAssureurId(id);
    setTaux(tauxDe(id));
  };
  // Change events bubble from the fields up to the form, whose handler clears this message as soon
  // as something is edited.
  const [erreur, setErreur] = useState("");
  // Read again at each render, so the amount on the submit button follows the rate as it is typed.
  const tauxLu = lireDecimalSaisi(taux);
  const part = partPriseEnCharge(base, tauxLu);

  const appliquer = () => {
    // The range is written as a negation so that NaN is refused too, since comparisons with NaN
    // are false. Thus 0 and 101 are refused and 100 passes.
    if (!(tauxLu > 0 && tauxLu <= 100)) return setErreur(traduire("Indiquez un taux de 1 à 100 %."));
    if (!assure.trim()) return setErreur(traduire("Indiquez le nom de l’assuré."));
    // A blank field yields an empty string, and spreading that adds no key. The card and employer
    // are therefore absent from the share when not filled in, rather than stored empty.
    const facultatifs = {
      ...(carte.trim() && { carte: carte.trim() }),
      ...(employeur.trim() && { employeur: employeur.trim() }),
    };
    // The base travels with the rate because the applied display needs both to work out the amount
    // again.
    onAppliquer({ assureurId, assure: assure.trim(), ...facultatifs, taux: tauxLu, base, part });
  };

  return (
    <form
      ref={montrerEntier}
      onSubmit={(evenement) => {
        // Stops the browser from submitting the form itself, which would reload the page.
        evenement.preventDefault();
        appliquer();
      }}
      onChange={() => setErreur("")}
      className="flex flex-col gap-3 rounded-xl border border-trait bg-surface p-3.5"
    >
      <h3 className="flex items-center gap-2 text-sm font-semibold">
        <HeartPulse className="size-4 text-info" />
        {traduire("Tiers payant")}
      </h3>
      <Champ libelle={traduire("Assureur")}>
        <ListeDeroulante value={assureurId} onChange={({ target }) => changerAssureur(target.value)}>
          {assureurs.map(({ client }) => (
            <option key={client._id} value={client._id}>
              {client.nom}
            </option>
          ))}
        </ListeDeroulante>
      </Champ>
      <div className="grid grid-cols-[minmax(0,1fr)_5.5rem] gap-3">
        <Champ libelle={traduire("Assuré")}>
          <SaisieProposee
            autoFocus
            maxLength={60}
            propositions={connus}
            valeur={assure}
            onChange={(nom, choisi) => {
              setAssure(nom);
              // Here `part` is the cover remembered for the chosen person, not the amount of the
              // same name outside. A name typed without choosing a proposal finds none, and the
              // other fields stay as they are.
              const part = connus.find(({ id }) => id === choisi?.id)?.contenu;
              if (!part) return;
              // Card and employer are replaced even when the chosen person has none, so the
              // details of the previous person don't stay under the new name.
              setCarte(part.carte ?? "");
              setEmployeur(part.employeur ?? "");
              const connu = assureurDe(part);
              // An insurer that is no longer listed leaves the current insurer and rate in place.
              if (connu) changerAssureur(connu);
            }}
          />
        </Champ>
        <Champ libelle={traduire("Taux")}>
          <Saisie
            inputMode="decimal"
            suffixe="%"
            maxLength={5}
            value={taux}
            onChange={({ target }) => setTaux(target.value)}
          />
        </Champ>
      </div>
      <div className="deux-champs">
        <Champ libelle={traduire("N° de carte")}>
          <Saisie maxLength={40} value={carte} onChange={({ target }) => setCarte(target.value)} />
        </Champ>
        <Champ libelle={traduire("Employeur")}>
          <Saisie maxLength={60} value={employeur} onChange={({ target }) => setEmployeur(target.value)} />
        </Champ>
      </div>
      <Refus>{erreur}</Refus>
      <div className="flex flex-wrap justify-end gap-2">
        <Bouton variante="fantome" taille="sm" onClick={onAnnuler}>
          {traduire("Annuler")}
        </Bouton>
        <Bouton type="submit" variante="principal" taille="sm" className="chiffres">
          {traduire("Appliquer")} · {formaterMontant(part)}
        </Bouton>
      </div>
    </form>
  );
}
