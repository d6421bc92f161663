/*
 * Creates a purchase order as a draft, or changes an existing draft, in one form. The starting
 * values come from the draft or from what the caller prepared, such as the lines of a suggestion;
 * they are checked, turned into record fields and written under the current author. After the save
 * the local data is read again and the order's own window opens, where it can be sent. Choosing a
 * supplier can also move the wished delivery date.
 */
import { ClipboardPen } from "lucide-react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourCourant } from "@/core/settings/dates";
import { joindre } from "@/core/settings/textes";
import { SaisieFournisseur } from "@/dialogs/purchasing/SaisieFournisseur";
import {
  type BonSaisi,
  champsBon,
  fournisseurNomme,
  livraisonProposee,
  refusBon,
} from "@/domain/purchasing/bonSaisi";
import { bonsCommande } from "@/domain/purchasing/bonsCommande";
import { etatsDemandesAchat, regrouperDemandesParFournisseur } from "@/domain/purchasing/demandesAchat";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerBonCommande, modifierBonCommande } from "@/writers/purchasing/bonsCommande";
import type { DemandesCommandees } from "@/writers/purchasing/demandesAchat";
import type { NouveauBon, SuiteFenetre } from "../fenetres";
import { LignesBon, TotalBon } from "./LignesBon";
import { valeursBon } from "./saisieBon";

/**
 * Tells whether the group that these requests came from still has something to order. It reads the
 * store at the moment of the call instead of subscribing, so an order made on another device
 * counts as soon as the local data has it.
 */
function resteACommander({ groupe }: DemandesCommandees): boolean {
  const donnees = donneesLocales.getState();
  return regrouperDemandesParFournisseur(etatsDemandesAchat(donnees), donnees.articles).some(
    ({ cle }) => cle === groupe,
  );
}

interface Proprietes extends SuiteFenetre, NouveauBon {
  /** The draft to change; none for a new order. */
  bonId?: string;
}

export function FenetreSaisieBonCommande({ bonId, demandes, onFermer, ouvrir, ...nouveau }: Proprietes) {
  const couts = voitCouts(useRole());
  // Subscribed to the store, so that a draft sent or closed elsewhere changes its status here
  // while the form is open; saving relies on that status.
  const etat = useStore(donneesLocales, (donnees) => bonsCommande(donnees, jourCourant()).get(bonId ?? ""));
  const bon = etat?.bon;
  const formulaire = useFormulaire<BonSaisi>({
    // nouveau is what is left of the props once the draft id, the requests and the callbacks are
    // taken out.
    depart: () => valeursBon(bon, nouveau, couts, jourCourant()),
    // Articles are taken from the store when the check runs, so one that changed after the form
    // opened is judged on its present record.
    verifier: (saisi) => refusBon(saisi, indexerParId(donneesLocales.getState().articles), jourCourant()),
    // Kept apart from the refusals of verifier, since a possible duplicate is for the person to
    // judge. Orders that don't come from requests get false here and so no warning.
    avertir: () => ({
      lignes:
        !!demandes &&
        !resteACommander(demandes) &&
        traduire(
          "Ces demandes viennent d’être commandées sur un autre appareil : vérifiez que ce bon n’est pas en double.",
        ),
    }),
    enregistrer: async (saisi, cle) => {
      // Stops before any write, so late changes can't land on an order that the supplier may
      // already have. A new order has no etat and passes.
      if (etat && etat.statut !== "brouillon")
        throw new Error(
          traduire("Ce bon n’est plus un brouillon : il a été envoyé ou supprimé entre-temps."),
        );
      const { articles, fournisseurs } = donneesLocales.getState();
      const champs = champsBon(saisi, indexerParId(articles), fournisseurs);
      // Both branches must yield id and numero for what follows. The change reuses the draft it
      // already holds, with _id passed on as id; the creation takes them from the writer, which
      // also receives the requests being ordered. The prefixes keep the keys of a change and of a
      // creation apart for the same cle.
      const { id, numero } = bon
        ? await modifierBonCommande(bon, champs, auteurCourant(), `bon_modif:${cle}`).then(() => ({
            ...bon,
            id: bon._id,
          }))
        : await creerBonCommande(champs, auteurCourant(), `bon:${cle}`, demandes);
      // The number of requests is announced for a creation only: a changed draft gets the other
      // notice even if requests were passed.
      if (!bon && demandes) {
        const n = demandes.demandeIds.length;
        notifier(traduire("Bon de commande créé"), {
          detail: traduirePluriel(n, "{n} demande commandée", "{n} demandes commandées"),
        });
      } else
        notifier(bon ? traduire("Bon de commande modifié") : traduire("Brouillon enregistré"), {
          detail: joindre(numero, champs.fournisseur),
        });
      // The order that opens next is read from the store.
      await relireDonnees();
      ouvrir({ genre: "bon", bonId: id });
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={ClipboardPen}
      titre={
        bon
          ? traduire("Modifier le bon {numero}", { numero: bon.numero })
          : traduire("Nouveau bon de commande")
      }
      description={traduire(
        "Le bon est enregistré en brouillon : vérifiez-le, puis envoyez-le au fournisseur.",
      )}
      onFermer={onFermer}
      pied={
        <>
          <TotalBon de={formulaire} couts={couts} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="">
            {bon ? traduire("Enregistrer les modifications") : traduire("Enregistrer le brouillon")}
          </PiedFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <Livraison de={formulaire} />
        <LignesBon de={formulaire} couts={couts} />
        <ChampDe
          de={formulaire}
          nom="note"
          libelle={traduire("Note pour le fournisseur")}
          aide={traduire("Facultatif : créneau de livraison, consigne des casiers vides…")}
        >
          {(champ) => <SaisieLongue {...champ} maxLength={300} />}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}

/** From whom, and when: a supplier on record has their own delay. */
function Livraison({ de }: { de: Formulaire<BonSaisi> }) {
  const choisir = (nom: string) => {
    const { fournisseurs } = donneesLocales.getState();
    // Has to be read before changer runs, while the form still holds the previous name.
    const avant = fournisseurNomme(fournisseurs, de.etat.getState().valeurs.fournisseur);
    const choisi = fournisseurNomme(fournisseurs, nom);
    // Going from one recorded supplier to another replaces the date with the proposal for the new
    // one. Typing the same supplier again, or a name that matches no record, leaves the date as it
    // was, so a date set by hand isn't lost for nothing.
    de.changer({
      fournisseur: nom,
      ...(choisi && choisi !== avant && { livraison: livraisonProposee(jourCourant(), choisi) }),
    });
  };
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <ChampDe de={de} nom="fournisseur" libelle={traduire("Fournisseur")}>
        {({ valeur }) => <SaisieFournisseur valeur={valeur} onChange={choisir} />}
      </ChampDe>
      <ChampDe de={de} nom="livraison" libelle={traduire("Livraison souhaitée")}>
        {(champ) => <SaisieJour {...champ} min={jourCourant()} />}
      </ChampDe>
    </div>
  );
}
