/*
 * Sells prepaid packages at the counter and pays for articles with the sessions they hold.
 * ajouterForfait puts a package in the cart for a customer. payerAvecForfait saves the cart,
 * matches the package to the order's lines, writes the result as a discount, then reads the store
 * again. ForfaitsClientVente makes the same match in advance, on saved and unsaved lines together,
 * to decide which buttons are enabled. Both sides share the rule in utilisable and the sale state
 * in etatVente.
 */
import { IdCard } from "lucide-react";
import type { Forfait } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { ForfaitVendu } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { maintenantServeur, useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { CarteProduit, PastilleCarte } from "@/dialogs/articles/CarteProduit";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { LigneForfaitClient } from "@/dialogs/customers/LigneForfaitClient";
import {
  appliquerForfait,
  decrireForfait,
  forfaitDeVente,
  forfaitsClients,
  numeroForfait,
  type SuiviForfait,
  seancesDejaCouvertes,
  seancesForfait,
  texteValidite,
} from "@/domain/offers/forfaits";
import { remisesCommande } from "@/domain/orders/additionPayee";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { Bouton } from "@/ui/blocks/Bouton";
import { seanceForfait } from "@/writers/orders/remises";
import { demanderClientForfait } from "./encaisserVente";
import { enregistrerPanier } from "./enregistrerPanier";
import { changerPanier, etatVente, occuper, useVente } from "./etatVente";
import { focaliserRecherche } from "./focaliserRecherche";

const texteSeances = (n: number) => traduirePluriel(n, "{n} séance", "{n} séances");

/**
 * Reads the store at the moment of the call and subscribes to nothing, so a renamed product shows
 * only at the next render. A product that is no longer in the list gives "?" instead of an error.
 */
const nomProduit = (id: string): string =>
  indexerParId(donneesLocales.getState().produits).get(id)?.nom ?? "?";

/** Sells a package in the name of a customer, who is asked for first when there is none. */
export function ajouterForfait(forfait: Forfait, clientId = etatVente.getState().clientId): void {
  if (!clientId) {
    // The package is kept in the sale state before the customer is asked for, because this call
    // then ends without touching the cart.
    etatVente.setState({ forfaitEnAttente: forfait });
    demanderClientForfait("info");
    return;
  }
  const donnees = donneesLocales.getState();
  changerPanier((panier) => {
    const vendus = donnees.lignes.filter((ligne) => ligne.forfait);
    // The stored package lines alone would miss a number given to a package that has not been
    // saved yet, so articlesPris adds what the current sale holds before the next number is
    // chosen.
    const numero = numeroForfait([...vendus, ...articlesPris(donnees, etatVente.getState())]);
    // A second tap on the same package appends another line of quantity 1 instead of raising the
    // first, since each line carries its own number and customer. produitId holds the package's
    // _id, which is the key the grid uses to look up how many are in the cart.
    return [
      ...panier,
      {
        produitId: forfait._id,
        nom: traduire("Forfait {numero} · {nom}", { numero, nom: forfait.nom }),
        prix: forfait.prix,
        station: "bar",
        qte: 1,
        forfait: forfaitDeVente(forfait, nomProduit, clientId, numero),
      },
    ];
  });
  focaliserRecherche();
}

/** Of a package still in the cart: all its sessions are left. */
const suiviNeuf = (f: ForfaitVendu): Pick<SuiviForfait, "f" | "restant" | "restantPar"> => ({
  f,
  restant: seancesForfait(f),
  restantPar: new Map(f.prestations.map(({ produitId, seances = 0 }) => [produitId, seances])),
});

/**
 * A cart that was never saved has no order, so there are no written discounts to take into account
 * and the list passed on is empty.
 */
const dejaCouvertes = (donnees: Collections, commandeId: string | undefined) =>
  seancesDejaCouvertes(donnees, commandeId ? remisesCommande(donnees, commandeId).ecrites : []);

/**
 * The package must belong to the customer of the sale. An active one can be used in any order; one
 * still "a-regler" only in the order that sells it. For example, a package sold in order A and not
 * settled yet passes with commandeId A, and fails with order B or with no order at all.
 */
const utilisable = ({ etat, vente, f }: SuiviForfait, clientId: string | undefined, commandeId?: string) =>
  f.clientId === clientId &&
  (etat === "active" || (etat === "a-regler" && !!commandeId && vente.commandeId === commandeId));

/** One discount for each time a package is used; a second try after a failure writes the same one. */
const idsSeances = new Map<string, IdDe<"remise">>();

/** Pays with its sessions what a package covers in the sale. */
export const payerAvecForfait = (numero: string): Promise<unknown> =>
  occuper(async () => {
    const { clientId } = etatVente.getState();
    // Sessions are written against an order, so the cart has to be saved first. With no customer,
    // or no order id from the save, the function stops without a message.
    const commandeId = clientId && (await enregistrerPanier());
    if (!commandeId) return;
    // Read after the save on purpose: a snapshot taken before the await could lack the lines and
    // the package that were still in the cart.
    const donnees = donneesLocales.getState();
    // The button passes only a number, and what it was drawn from may have changed since. The
    // package is therefore looked up again at server time and tested again, now with the id of the
    // saved order, which lets through a package sold in that same order.
    const suivi = forfaitsClients(donnees, maintenantServeur(), fuseauEtablissement()).find(
      (un) => un.f.numero === numero && utilisable(un, clientId, commandeId),
    );
    if (!suivi)
      return notifier(traduire("Forfait indisponible"), {
        ton: "erreur",
        detail: traduire("Ce forfait ne sert plus : expiré, épuisé ou annulé."),
      });
    // A package cannot pay for the sale of a package, and lines attached to a parent line are not
    // matched on their own.
    const lignes = lignesActives(donnees, commandeId).filter(
      ({ parentId, forfait }) => !parentId && !forfait,
    );
    const prises = appliquerForfait(suivi, lignes, dejaCouvertes(donnees, commandeId));
    if (!prises.length)
      return notifier(traduire("Rien à payer avec ce forfait"), {
        ton: "info",
        detail: traduire("Aucune de ses prestations dans cette vente, ou plus de séance."),
      });
    // The key joins the sale that sold the package with the exact sessions taken. A retry that
    // finds the same sessions gets the same key and thus the same id; if the cart changed in
    // between, the sessions differ and a new id is drawn.
    const cle = `${suivi.vente._id} ${JSON.stringify(prises)}`;
    const id = idsSeances.get(cle) ?? tirerId("remise");
    // Stored before the write: if seanceForfait throws, the delete further down is not reached and
    // the id waits here for the next try.
    idsSeances.set(cle, id);
    const { valeurSeance, vente, restant } = suivi;
    await seanceForfait(
      {
        commandeId,
        forfait: { venteId: vente._id, numero, valeurSeance },
        lignes: prises,
        parId: utilisateurCourant()._id,
      },
      id,
    );
    // Once written, the id must not serve again, or a later use of the same package for identical
    // sessions would find it and reuse it.
    idsSeances.delete(cle);
    // Until the store has it, the same sessions would look free.
    await relireDonnees();
    // restant dates from before this payment, so the sessions just taken are subtracted here. With
    // 10 left and lines taking 2 and 1, seances is 3 and the message says that 7 remain.
    const seances = sommeDe(prises, ({ qte }) => qte);
    notifier(traduire("Payé avec le forfait {numero}", { numero }), {
      detail: traduire("{seances} · reste {reste}", {
        seances: texteSeances(seances),
        reste: texteSeances(restant - seances),
      }),
    });
  });

/** A package in the sale grid. */
export function CarteForfait({ forfait, dansPanier }: { forfait: Forfait; dansPanier: number }) {
  const { _id, nom, prix, validite } = forfait;
  // The package lists its services by product id, so each one is given its name before the
  // description is built.
  const prestations = forfait.prestations.map((une) => ({ ...une, nom: nomProduit(une.produitId) }));
  return (
    <CarteProduit
      nom={nom}
      teinteDe={_id}
      categorie={traduire("Forfaits")}
      prix={prix}
      pastille={
        <PastilleCarte ton="laiton" icone={IdCard}>
          {texteSeances(seancesForfait(forfait))}
        </PastilleCarte>
      }
      detail={`${decrireForfait({ ...forfait, prestations })} · ${texteValidite(validite)}`}
      dansPanier={dansPanier}
      onClick={() => ajouterForfait(forfait)}
    />
  );
}

/** The packages that the customer can spend on this sale, those just sold included. */
export function ForfaitsClientVente() {
  const { donnees, client, clientId, commandeId, panier, occupe, chiffres } = useVente();
  const maintenant = useMaintenant(60_000);
  if (!client) return null;
  // The same test as in payerAvecForfait. Before the first save commandeId is undefined, so only
  // active packages pass.
  const achetes = forfaitsClients(donnees, maintenant, fuseauEtablissement()).filter((suivi) =>
    utilisable(suivi, clientId, commandeId),
  );
  // Packages still in the cart come from its lines, not from the stored sales, so they are
  // gathered apart. Lines without a package add nothing to the list.
  const dansPanier = panier.flatMap(({ forfait }) => forfait ?? []);
  if (!achetes.length && !dansPanier.length) return null;

  // Unsaved lines have no stored id, so they get one from their place in the cart: with a package
  // first and a soap second, the soap becomes "panier:1". These ids serve only this preview;
  // payerAvecForfait works again from the saved lines.
  const lignes: Parameters<typeof appliquerForfait>[1] = [
    ...chiffres.enregistrees.filter(({ forfait }) => !forfait),
    ...panier.flatMap((ligne, i) => (ligne.forfait ? [] : { ...ligne, _id: `panier:${i}` })),
  ];
  const couvertes = dejaCouvertes(donnees, commandeId);
  // A dry run of the match that payerAvecForfait makes: nothing is written, and one session that
  // could be taken is enough to enable the button. For a package in the cart, suiviNeuf supplies
  // full counts, with 0 for a service that states no number of sessions.
  const sert = (suivi: Parameters<typeof appliquerForfait>[0]) =>
    appliquerForfait(suivi, lignes, couvertes).length > 0;

  // Both lists lead to the same payment. For a package still in the cart, the save inside
  // payerAvecForfait comes first, and the package is then found again by its number.
  return (
    <div className="flex flex-col gap-2">
      {achetes.map((suivi) => (
        <LigneForfaitClient
          key={suivi.vente._id}
          c={suivi}
          client={client.nom}
          occupe={occupe}
          peutUtiliser={sert(suivi)}
          onUtiliser={() => payerAvecForfait(suivi.f.numero)}
        />
      ))}
      {dansPanier.map((forfait) => (
        <div
          key={forfait.numero}
          className="flex items-center gap-2.5 rounded-xl border border-dashed border-trait-fort px-3 py-2.5"
        >
          <IdCard className="size-4.5 text-encre-3" />
          <div className="min-w-0 flex-1">
            <p className="text-petit leading-5 font-medium">
              {forfait.nom}{" "}
              <span className="chiffres text-xs font-normal text-encre-3">{forfait.numero}</span>
            </p>
            <p className="text-xs leading-4.5 text-encre-2">
              {traduire("Dans le panier : utilisable dès cette vente.")}
            </p>
          </div>
          <Bouton
            taille="sm"
            disabled={occupe || !sert(suiviNeuf(forfait))}
            onClick={() => payerAvecForfait(forfait.numero)}
          >
            {traduire("Utiliser")}
          </Bouton>
        </div>
      ))}
    </div>
  );
}
