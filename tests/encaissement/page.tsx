/**
 * The dialogs around a payment over a real local database: `npm run dev`, then /tests/encaissement/. `?theme=sombre`,
 * `?role=gerant` and `?ouvrir=comptoir` set it up; `?sorties` adds what the drawer owes, `?vider` starts afresh.
 */

import { useListes } from "@/core/data/useListes";
import "@/ui/theme/theme.css";
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecouterBases } from "@/core/data/magasin";
import { definirModeDemo, lirePoste } from "@/core/device/poste";
import { auteurCourant, connecter } from "@/core/device/sessionUtilisateur";
import { EncaisserCompteClient } from "@/dialogs/customers/EncaisserCompteClient";
import { FenetreRendreCredit } from "@/dialogs/customers/FenetreRendreCredit";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import type { ChangementReglages } from "@/domain/settings/gestionReglages";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { FenetreOrdonnance } from "@/screens/sale/dialogs/FenetreOrdonnance";
import { Bouton } from "@/ui/blocks/Bouton";
import { garderDoubleAppui } from "@/ui/blocks/doubleAppui";
import { ZoneNotifications } from "@/ui/blocks/ZoneNotifications";
import { garderCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { appliquerTheme, choisirTheme } from "@/ui/theme/theme";
import { enregistrerEtablissementGestion } from "@/writers/settings/gestionReglages";
import { NOMS_ADDITIONS, remplir } from "./donnees";

/**
 * Read once, when the module loads: a changed query string counts only after a reload.
 */
const adresse = new URLSearchParams(location.search);
/** Half the application: only for those who ask. */
const sorties = adresse.has("sorties") ? await import("./sorties") : undefined;

/**
 * Holds the name of the open window in `ouvert` and the last result in `fin`. Each branch below
 * compares that one name, so two windows are never open together, and a name that matches nothing
 * shows no window.
 */
function Page() {
  // Null when `?ouvrir` is absent, so the page starts with its buttons alone. The setter also goes
  // out as the global `montrer`, the way to open a window of `SORTIES` once the page runs, as
  // those have no button.
  const [ouvert, setOuvert] = useState(adresse.get("ouvrir"));
  const [fin, setFin] = useState("");
  const fermer = () => setOuvert(null);
  // One page shows them all, one after the other.
  Object.assign(globalThis, { montrer: setOuvert });
  // Worked out from the lists at each render, so a balance shown in a window follows what has just
  // been written once the lists reload.
  const comptes = comptesClients(useListes());
  // The result outlives the window: it stays in the output until another one replaces it, where a
  // journey can read it. Closing by `fermer` alone leaves the earlier text in place.
  const finir = (texte: string) => {
    setFin(texte);
    fermer();
  };
  const ngo = comptes.get("client:ngo");
  // A debt is positive and a credit negative, hence the sign change in the "rendre" window: with
  // `du` at -5,000, at most 5,000 can be handed back. Without an account for the client, the
  // button opens nothing.
  const jean = comptes.get("client:jean");
  return (
    <main className="flex flex-wrap items-center gap-3 p-5">
      {[...NOMS_ADDITIONS, "versement", "reglement", "carte", "rendre", "ordonnance"].map((nom) => (
        <Bouton key={nom} onClick={() => setOuvert(nom)}>
          {nom}
        </Bouton>
      ))}
      <output data-testid="fin">{fin}</output>
      {ouvert && NOMS_ADDITIONS.includes(ouvert) && (
        <FenetreEncaissement
          commandeId={`commande:${ouvert}`}
          client={adresse.get("client") ?? undefined}
          onFermer={fermer}
          onSolde={({ ticket, rendu }) => finir(`Soldée ${ticket.net}, rendu ${rendu}`)}
        />
      )}
      {ouvert === "versement" && (
        <FenetreEncaissement
          commandeId="commande:table"
          versement={{
            titre: "Mise de côté M-001 · Mme Ngo Bassa",
            montant: 3_000,
            // A deposit can end in two ways: here with something left to pay, or in `onSolde` when
            // nothing is left. Both close the window through `finir`.
            onPartiel: ({ montant, reste }) => finir(`Versé ${montant}, reste ${reste}`),
          }}
          onFermer={fermer}
          onSolde={() => finir("Soldée")}
        />
      )}
      {ouvert === "reglement" && ngo && <EncaisserCompteClient compte={ngo} onFermer={fermer} />}
      {ouvert === "carte" && jean && <EncaisserCompteClient compte={jean} prepaiement onFermer={fermer} />}
      {ouvert === "rendre" && jean && (
        <FenetreRendreCredit
          clientId="client:jean"
          nom="Jean Fotso"
          maximum={-jean.du}
          titre="Rendre son argent à Jean Fotso"
          motifs={["Le client reprend le solde de sa carte", "Carte rendue"]}
          onFermer={fermer}
        />
      )}
      {ouvert === "ordonnance" && (
        <FenetreOrdonnance
          commandeId="commande:comptoir"
          lignes={[{ produitId: "produit:codeine", nom: "Codéine 30 mg", qte: 2, liste: "stupefiant" }]}
          onFermer={fermer}
          onInscrite={() => finir("Ordonnance inscrite")}
        />
      )}
      {ouvert && sorties?.SORTIES[ouvert]?.(fermer)}
      <ZoneNotifications />
    </main>
  );
}

/** For the journeys: what the database holds. */
async function documents(type: string) {
  // The ids start with their type, so a range of ids stands in for a query. The colon in both
  // bounds matters: "travail" finds `travail:1` but not `travail_etape:1:retire`. Documents of the
  // catalogue database are not searched.
  const { rows } = await baseOperations.allDocs({
    include_docs: true,
    startkey: `${type}:`,
    endkey: `${type}:\uffff`,
  });
  return rows.map(({ doc }) => doc);
}

// Only a device that has no setting yet becomes a demonstration; one that is already set up keeps
// its own.
if (!lirePoste()) definirModeDemo(true, "commerce");
ouvrirBases();
// A destroyed database can't be used again, so the bases are opened a second time before anything
// reads them below.
if (adresse.has("vider")) {
  await detruireBases();
  ouvrirBases();
}
// Filled only when empty, so a reload keeps what was done. It also means that `?sorties` adds
// nothing to a base that already has documents: use it with `?vider`. The ordinary example goes in
// first.
if ((await baseOperations.info()).doc_count === 0) {
  await remplir();
  await sorties?.remplirSorties();
}
/** As the owner does on another device. */
const regler = (champs: ChangementReglages) => enregistrerEtablissementGestion(champs, "utilisateur:awa");

/**
 * A function and not a value, since the session can open or close while the page runs; undefined
 * when none is open.
 */
const caisseOuverte = () => sessionOuverte(donneesLocales.getState(), auteurCourant())?._id;
/** What another device wrote, or the owner decided, is there at once. */
const relire = () => donneesLocales.getState().charger();

// `baseOperations` is copied here as it stands, so this must come after the reopening that
// `?vider` causes, or the global would point to a destroyed database.
Object.assign(globalThis, { documents, baseOperations, regler, caisseOuverte, relire });
// The users are looked up in this state just below: without the load, nobody would be found and
// nobody signed in.
await donneesLocales.getState().charger();
ecouterBases();
const role = adresse.get("role") ?? "caissier";
const utilisateur = donneesLocales.getState().utilisateurs.find((un) => un.role === role);
// A role that nobody has leaves the page without a session, and no error is raised.
if (utilisateur) connecter(utilisateur);
appliquerTheme();
// As the application does.
garderDoubleAppui();
garderCodesLus();
// Anything but "sombre", a missing value included, gives the light theme.
choisirTheme(adresse.get("theme") === "sombre" ? "sombre" : "clair");
// Comes after the awaits above, so the first render already has its lists and its user. The router
// lives in memory: a window that navigates leaves the address, and the settings it carries,
// untouched.
createRoot(document.getElementById("racine")!).render(
  <StrictMode>
    <MemoryRouter>
      <Page />
    </MemoryRouter>
  </StrictMode>,
);
