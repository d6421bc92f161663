/*
 * Two dialogs for orders without a table: one creates a take-away or delivery order, the other
 * records who leaves with a delivery. Both keep what is typed as raw text in local state, turn it
 * into values only on submission, and run their write through the same pair of hooks, which gives
 * the button its busy state. The first then leads to the order's own screen, while the second
 * simply closes.
 */
import { Bike, ShoppingBag } from "lucide-react";
import { useId, useState } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import type { Emporter } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { debutJourneeCourante } from "@/core/settings/journeeCommerciale";
import { fuseauEtablissement, sommesRondes } from "@/core/settings/reglagesEtablissement";
import { ChampsClient, clientSaisi, livrable, type SaisieClient } from "@/dialogs/customers/ChampsClient";
import { heureSouhaitee } from "@/domain/orders/commandesComptoir";
import { numeroDuJour } from "@/domain/orders/emporter";
import { routeTable } from "@/domain/orders/feuilleCommande";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerEmporter } from "@/writers/sales/commandes";
import { partirEnLivraison } from "./actionsEmporter";

/** Takes down who wants what where, then opens the order for its articles. */
export function DialogueNouvelleCommandeEmporter({ onFermer }: { onFermer: () => void }) {
  const naviguer = useNavigate();
  // An empty id stands for nobody signed in, which keeps the type a plain string.
  const parId = useStore(sessionUtilisateur, (session) => session.utilisateur?._id ?? "");
  const { occupe, ecrire } = useEcriture();
  // Drawn once, when the dialog opens, because the function itself is passed and not its result. A
  // second submission after a failure thus carries the same key as the first, instead of
  // presenting itself as another order.
  const [cle] = useState(nouvelId);
  const [mode, setMode] = useState<"emporter" | "livraison">("emporter");
  const [client, setClient] = useState<SaisieClient>({ nom: "", telephone: "", adresse: "" });
  // Hours and minutes as the time field gives them, or empty for as soon as possible. The date is
  // added on submission.
  const [heure, setHeure] = useState("");
  // Text, as the amount field and the quick choices exchange strings. It survives a change of mode
  // even though its field disappears.
  const [frais, setFrais] = useState("");
  const [note, setNote] = useState("");

  const livraison = mode === "livraison";
  // A take-away order can be created with no customer details at all; a delivery has to pass the
  // check on its customer first.
  const complete = !livraison || livrable(client);

  const creer = async () => {
    // Daily numbers start again with the business day, so its start bounds the orders that are
    // counted. The list is read from the store at the moment of submission, to include orders that
    // arrived while the dialog was open.
    const debut = debutJourneeCourante().toISOString();
    // Hour and note are spread in only when filled: spreading an empty string adds no field, so
    // the document lacks the field instead of holding an empty one. A note of spaces is trimmed to
    // nothing and left out too. Fees apply to a delivery alone: 1 000 typed before switching to
    // take-away is sent as 0, and so is an empty or unreadable amount.
    const fiche = await creerEmporter(
      {
        mode,
        numero: numeroDuJour(donneesLocales.getState().emporters, debut),
        client: clientSaisi(client, livraison),
        ...(heure && { heure: heureSouhaitee(heure, maintenantServeur(), fuseauEtablissement()) }),
        ...(note.trim() && { note: note.trim() }),
      },
      livraison ? Number(frais) || 0 : 0,
      parId,
      cle,
    );
    // Awaited before leaving, so that the order's screen opens only after the local data have been
    // read again.
    await relireDonnees();
    await naviguer(routeTable(fiche._id));
  };
  // The form and the button in the window's footer are separate elements; the two sets of props
  // tie them to the same submission.
  const { formulaire, bouton } = useFormulaire(complete, () => ecrire(creer));

  return (
    <Fenetre
      taille="xl"
      icone={ShoppingBag}
      titre={traduire("Nouvelle commande")}
      onFermer={onFermer}
      pied={
        <Bouton {...bouton} variante="principal" taille="lg" chargement={occupe} className="grow">
          {traduire("Créer et saisir la commande")}
        </Bouton>
      }
    >
      <form {...formulaire} className="flex flex-col gap-4">
        <GroupeChoix
          libelle={traduire("Type de commande")}
          valeur={mode}
          onChoisir={setMode}
          options={[
            { id: "emporter", libelle: traduire("À emporter"), icone: ShoppingBag },
            { id: "livraison", libelle: traduire("Livraison"), icone: Bike },
          ]}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampsClient
            valeur={client}
            onChange={setClient}
            livraison={livraison}
            libelleNom={livraison ? undefined : traduire("Nom du client (facultatif)")}
            libelleTelephone={livraison ? undefined : traduire("Téléphone (pour le prévenir)")}
          />
          <Champ libelle={traduire("Heure souhaitée")} aide={traduire("Vide : dès que possible")}>
            <Saisie type="time" value={heure} onChange={({ target }) => setHeure(target.value)} />
          </Champ>
          <Champ libelle={traduire("Note")}>
            <Saisie
              placeholder={traduire("Ex. : sans piment, sonner deux fois")}
              value={note}
              onChange={({ target }) => setNote(target.value)}
            />
          </Champ>
          {livraison && (
            <div className="flex flex-wrap items-end gap-x-4 gap-y-2 sm:col-span-2">
              <Champ libelle={traduire("Frais de livraison")} className="grow sm:max-w-40">
                <SaisieMontant valeur={frais} onChange={setFrais} />
              </Champ>
              <ChoixRapides
                className="sm:pb-1"
                actif={frais}
                onChoisir={setFrais}
                options={sommesRondes(0, 500, 1_000, 1_500, 2_000).map((montant) => ({
                  libelle: formaterMontant(montant),
                  valeur: String(montant),
                }))}
              />
            </div>
          )}
        </div>
      </form>
    </Fenetre>
  );
}

interface ProprietesDepart {
  /**
   * Supplies the number for the title and the address for the description, so whoever confirms
   * sees where the delivery goes.
   */
  emporter: Emporter;
  onFermer: () => void;
}

/** Who leaves with a delivery. */
export function DialogueDepartLivraison({ emporter, onFermer }: ProprietesDepart) {
  const parId = useStore(sessionUtilisateur, (session) => session.utilisateur?._id ?? "");
  // Only suggestions for the name field: a courier from outside can be typed freely. Members
  // marked inactive and the owner are left out, while a member without any mark counts as active.
  const equipe = useStore(donneesLocales, ({ utilisateurs }) => utilisateurs);
  // Ties the field to its list of suggestions by an id that stays unique on the page.
  const idNoms = useId();
  const { occupe, ecrire } = useEcriture();
  // The typed text is kept as it is, spaces included, so that a first name can be followed by a
  // surname. Only the trimmed form is checked and written: three spaces count as no name, and the
  // form stays incomplete.
  const [saisi, setLivreur] = useState("");
  const livreur = saisi.trim();

  // Closes only once the write has succeeded; if it fails, the dialog stays open with the name
  // still in it.
  const partir = async () => {
    await partirEnLivraison(emporter, livreur, parId);
    onFermer();
  };
  const { formulaire, bouton } = useFormulaire(livreur !== "", () => ecrire(partir));
  return (
    <Fenetre
      icone={Bike}
      titre={traduire("Départ en livraison · n° {numero}", { numero: emporter.numero })}
      description={emporter.client.adresse}
      onFermer={onFermer}
      pied={
        <Bouton {...bouton} variante="principal" taille="lg" chargement={occupe} className="grow">
          {traduire("Confirmer le départ")}
        </Bouton>
      }
    >
      <form {...formulaire}>
        <Champ libelle={traduire("Livreur")}>
          <Saisie
            autoFocus
            list={idNoms}
            autoComplete="off"
            placeholder={traduire("Nom du livreur")}
            value={saisi}
            onChange={({ target }) => setLivreur(target.value)}
          />
        </Champ>
        <datalist id={idNoms}>
          {equipe
            .filter(({ actif, role }) => actif !== false && role !== "proprietaire")
            .map(({ _id, nom }) => (
              <option key={_id} value={nom} />
            ))}
        </datalist>
      </form>
    </Fenetre>
  );
}
