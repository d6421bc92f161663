/*
 * Provides two dialogs for orders that customers do not eat at a table: one creates a take-away or
 * delivery order, the other records who leaves with a delivery. The first uses a single form,
 * whose mode decides which checks run, which fields appear and whether a fee is sent. On submit it
 * writes the order, rereads the local data, goes to the screen of the order and closes. The second
 * asks for a name, with members of the team as suggestions, and hands it to partirEnLivraison
 * before closing. Both take the id of the acting user from the session and read the shared
 * donneesLocales store.
 */
import { Bike, ShoppingBag } from "lucide-react";
import { useMemo } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { useUtilisateur } from "@/core/access/session";
import type { Emporter } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement, sommesRondes } from "@/core/settings/reglagesEtablissement";
import {
  ChampsClient,
  clientSaisi,
  type SaisieClient,
  verifierClient,
} from "@/dialogs/customers/ChampsClient";
import { heureSouhaitee } from "@/domain/orders/commandesComptoir";
import { numeroDuJour } from "@/domain/orders/emporter";
import { routeTable } from "@/domain/orders/routesSalle";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieHeure } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { creerEmporter } from "@/writers/orders/commandes";
import { partirEnLivraison } from "./actionsEmporter";

/**
 * Holds the fields of both kinds of order in one object, so changing the mode needs no second
 * form. What does not apply to the chosen mode is sorted out on submit.
 */
interface Saisies extends SaisieClient {
  mode: "emporter" | "livraison";
  /**
   * Left blank, it means as soon as possible, and the order is created without a time.
   */
  heure: string;
  /**
   * Counts for a delivery only.
   */
  frais: number;
  note: string;
}

/** Takes down who wants what where, then opens the order for its articles. */
export function FenetreNouvelleCommandeEmporter({ onFermer }: { onFermer: () => void }) {
  const naviguer = useNavigate();
  const parId = useUtilisateur()?._id ?? "";
  const formulaire = useFormulaire<Saisies>({
    depart: () => ({ mode: "emporter", nom: "", telephone: "", adresse: "", heure: "", frais: 0, note: "" }),
    // Only a delivery has its customer checked. A take-away yields no errors, which is why its
    // name can be labelled as optional.
    verifier: (saisie) => (saisie.mode === "livraison" ? verifierClient(saisie, true) : {}),
    // The write comes first because the route needs the _id it returns. If creerEmporter rejects,
    // none of the later steps runs: there is no navigation, onFermer is not called, and the
    // rejection goes back to the form.
    enregistrer: async (saisie, cle) => {
      const { mode, heure, frais } = saisie;
      const livraison = mode === "livraison";
      // Start of the current day, from which numeroDuJour works out the number of the order
      // together with the take-away orders held locally.
      const debut = debutJourneeCourante().toISOString();
      // Trimmed before the test below, so a note made of spaces counts as no note. Spreading a
      // falsy value adds no key: without a note or a time, the order has no `note` or `heure`
      // field at all, rather than a blank one.
      const note = saisie.note.trim();
      // The fee is chosen by mode and not read blindly from the form, which may still hold an
      // amount entered before the mode changed: with 1,000 entered and take-away then chosen, 0 is
      // sent.
      const fiche = await creerEmporter(
        {
          mode,
          numero: numeroDuJour(donneesLocales.getState().emporters, debut),
          client: clientSaisi(saisie, livraison),
          ...(heure && { heure: heureSouhaitee(heure, maintenantServeur(), fuseauEtablissement()) }),
          ...(note && { note }),
        },
        livraison ? frais : 0,
        parId,
        cle,
      );
      // Awaited before navigating, so that the screen of the order opens after the data has been
      // read again with the new order written.
      await relireDonnees();
      // `void` leaves the result of the navigation unawaited, so onFermer runs at once.
      void naviguer(routeTable(fiche._id));
      // The next screen may take its time, while the button would make another order.
      onFermer();
    },
  });
  // Takes only the mode out of the form, since the labels, the customer fields and the fee field
  // depend on it.
  const mode = useValeurs(formulaire, (saisie) => saisie.mode);
  const livraison = mode === "livraison";

  // The amount field and the quick choices of the fee share one value and one onChange, so picking
  // a round sum also fills the field. For a delivery the customer labels are passed as undefined,
  // because the wording "facultatif" would contradict the check made on submit.
  return (
    <Fenetre
      taille="xl"
      icone={ShoppingBag}
      titre={traduire("Nouvelle commande")}
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} taille="lg">
          {traduire("Créer et saisir la commande")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col gap-4">
        <GroupeChoix
          libelle={traduire("Type de commande")}
          valeur={mode}
          onChoisir={(choisi) => formulaire.changer({ mode: choisi })}
          options={[
            { id: "emporter", libelle: traduire("À emporter"), icone: ShoppingBag },
            { id: "livraison", libelle: traduire("Livraison"), icone: Bike },
          ]}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampsClient
            de={formulaire}
            livraison={livraison}
            autoFocus={pointeurFin()}
            libelleNom={livraison ? undefined : traduire("Nom du client (facultatif)")}
            libelleTelephone={livraison ? undefined : traduire("Téléphone (pour le prévenir)")}
          />
          <ChampDe
            de={formulaire}
            nom="heure"
            libelle={traduire("Heure souhaitée")}
            aide={traduire("Vide : dès que possible")}
          >
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
          <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
            {(champ) => (
              <SaisieTexte {...champ} placeholder={traduire("Ex. : sans piment, sonner deux fois")} />
            )}
          </ChampDe>
          {livraison && (
            <ChampDe
              groupe
              de={formulaire}
              nom="frais"
              libelle={traduire("Frais de livraison")}
              className="sm:col-span-2"
            >
              {({ valeur, onChange }) => (
                <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
                  <SaisieSomme
                    aria-label={traduire("Frais de livraison")}
                    valeur={valeur}
                    onChange={onChange}
                    className="grow sm:max-w-40"
                  />
                  <ChoixRapides
                    actif={valeur}
                    onChoisir={onChange}
                    options={sommesRondes(0, 500, 1_000, 1_500, 2_000).map((montant) => ({
                      libelle: formaterMontant(montant),
                      valeur: montant,
                    }))}
                  />
                </div>
              )}
            </ChampDe>
          )}
        </div>
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesDepart {
  /**
   * Delivery about to leave. Its number and the address of its customer head the window.
   */
  emporter: Emporter;
  onFermer: () => void;
}

/** Who leaves with a delivery. */
export function FenetreDepartLivraison({ emporter, onFermer }: ProprietesDepart) {
  const parId = useUtilisateur()?._id ?? "";
  // Subscribes to the users alone, so a change to another list of the store does not render this
  // window again.
  const equipe = useStore(donneesLocales, ({ utilisateurs }) => utilisateurs);
  // Suggests the team without the owner and without users whose `actif` is false. Comparing with
  // `!== false` keeps a user who has no `actif` value, where a plain truth test would drop them.
  // The memo keeps the same array between renders until the users change.
  const livreurs = useMemo(
    () =>
      equipe
        .filter(({ actif, role }) => actif !== false && role !== "proprietaire")
        .map(({ _id, nom }) => ({ id: _id, libelle: nom })),
    [equipe],
  );
  const formulaire = useFormulaire({
    bref: true,
    depart: () => ({ livreur: "" }),
    // Tests the trimmed text, so spaces alone bring up the message, while a name such as "Awa"
    // yields false in place of a message.
    verifier: ({ livreur }) => ({ livreur: !livreur.trim() && traduire("Indiquez le nom du livreur.") }),
    // Closes only after partirEnLivraison has succeeded. A rejection skips onFermer, so the window
    // is not closed on a departure that was not recorded.
    enregistrer: async ({ livreur }) => {
      await partirEnLivraison(emporter, livreur.trim(), parId);
      onFermer();
    },
  });
  return (
    <Fenetre
      icone={Bike}
      titre={traduire("Départ en livraison · n° {numero}", { numero: emporter.numero })}
      description={emporter.client.adresse}
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} taille="lg">
          {traduire("Confirmer le départ")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe de={formulaire} nom="livreur" libelle={traduire("Livreur")}>
          {(champ) => (
            <SaisieProposee
              {...champ}
              autoFocus
              placeholder={traduire("Nom du livreur")}
              propositions={livreurs}
            />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}
