/*
 * Turns a pasted text into guests of the current business day. `lireListeInvites` reads the text
 * for the check, for the count on the button and for the saving, so the three agree on what a
 * guest line is. Saving writes the guests, reloads the data, reports the result and closes the
 * window, in that order.
 */
import { UserPlus } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import { type InviteDuJour, lireListeInvites } from "@/domain/workshop/entrees";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ajouterInvites } from "@/writers/workshop/invites";

interface Proprietes {
  /**
   * Guests already known for the day; only their list names are used here.
   */
  invites: readonly InviteDuJour[];
  onFermer: () => void;
}

/** A list as it was received, pasted whole. */
export function FenetreAjouterInvites({ invites, onFermer }: Proprietes) {
  // Each list name once, in the order met. They serve as suggestions, and the first one fills the
  // field at the start.
  const listes = [...new Set(invites.map(({ liste }) => liste))];
  const formulaire = useFormulaire({
    depart: () => ({ liste: listes[0] ?? "", texte: "" }),
    // A field is in order when its entry is `false`; a text is the message to show.
    verifier: ({ liste, texte }) => ({
      liste: !liste.trim() && traduire("Donnez un nom à la liste."),
      texte: !lireListeInvites(texte).length && traduire("Indiquez au moins un invité."),
    }),
    enregistrer: async ({ liste, texte }) => {
      const lus = lireListeInvites(texte);
      // Gives back the guests that were already on the list. With 10 read and 3 known, the notice
      // says 7 added and names the 3.
      const connus = await ajouterInvites(liste, jourCommercial(), lus, auteurCourant());
      // Reloaded before the window closes, so the lists behind it already hold the new guests. A
      // failure up to here skips the closing and leaves the pasted text in place.
      await relireDonnees();
      notifier(traduirePluriel(lus.length - connus.length, "{n} invité ajouté", "{n} invités ajoutés"), {
        detail: connus.length
          ? traduire("Déjà sur la liste : {noms}.", { noms: connus.map(({ nom }) => nom).join(", ") })
          : liste.trim(),
      });
      onFermer();
    },
  });
  // Follows the text as it is typed, so the button tells how many guests would be read from it.
  const nombre = useValeurs(formulaire, ({ texte }) => lireListeInvites(texte).length);
  return (
    <FenetreFormulaire
      de={formulaire}
      titre={traduire("Ajouter des invités")}
      icone={UserPlus}
      action={traduirePluriel(nombre, "Ajouter {n} invité", "Ajouter {n} invités")}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="liste" libelle={traduire("Liste")}>
        {({ valeur, onChange }) => (
          <SaisieProposee
            valeur={valeur}
            onChange={(liste) => onChange(liste)}
            propositions={listes.map((libelle) => ({ id: libelle, libelle }))}
            maxLength={40}
            placeholder={traduire("Ex. : Anniversaire, Presse")}
          />
        )}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="texte"
        libelle={traduire("Invités")}
        aide={traduire("Un nom par ligne. « Awa +2 » : Awa et deux personnes avec elle.")}
      >
        {(champ) => <SaisieLongue {...champ} rows={8} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}
