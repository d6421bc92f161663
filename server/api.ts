/** What devices ask of the central server besides replication. */

import type { IdPersonne } from "@/core/data/documents/formes";
import { servirCarte } from "./carte";
import { Gestion } from "./gestion";
import { adresseDemandee, type Demande, porteur, Refuse } from "./http";
import type { Etablissement, Plateforme } from "./plateforme";

/**
 * Picks the fields by name: the establishment also carries its code and its access token, which
 * must not go out with them.
 */
const identite = (plateforme: Plateforme, { id, organisation }: Etablissement) => {
  const { nom, ville } = plateforme.fiche(id);
  return { id, nom, ville, organisation };
};

/**
 * Works without a device token, in two stages. With `adresse` first, the code of the establishment
 * is exchanged for its access token; with that token first, a member's PIN creates a device. In
 * both, GET only tells what the link leads to.
 */
function acces(plateforme: Plateforme, demande: Demande, [premier, adresse]: string[]) {
  const { etablissements } = plateforme.etat;
  const { methode, corps, requete } = demande;
  const inconnu = new Refuse(
    404,
    "acces_inconnu",
    "Ce lien d'accès n'est plus valable. Demandez-en un nouveau.",
  );
  if (premier === "adresse") {
    const etablissement = etablissements.find((e) => e.adresse === adresse);
    if (!etablissement) throw inconnu;
    if (methode === "GET") return { etablissement: identite(plateforme, etablissement) };
    // The comparison is handed over, not tested here: a wrong code is held back only if this call
    // throws before the token is returned.
    plateforme.limiterEssais(`code ${etablissement.id}`, corps.code === etablissement.code);
    return { jeton: etablissement.jetonAcces };
  }
  const etablissement = etablissements.find((e) => e.jetonAcces === premier);
  if (!etablissement) throw inconnu;
  // The members are copied field by field, so that nothing else of their records reaches someone
  // who has not given a PIN yet.
  if (methode === "GET")
    return {
      etablissement: identite(plateforme, etablissement),
      membres: plateforme
        .utilisateurs(etablissement.id)
        .map(({ _id, nom, role, fonction }) => ({ id: _id, nom, role, fonction })),
    };
  const membre = plateforme.verifierPin(etablissement.id, String(corps.membre), String(corps.pin));
  const nomPoste = `${corps.appareil} de ${membre.nom.split(" ")[0]}`;
  return {
    ...plateforme.creerPoste(etablissement.id, nomPoste, adresseDemandee(requete)),
    membre: membre._id,
  };
}

/**
 * The order matters: the routes above the reading of the device token answer callers that have
 * none yet, and those below need a known device.
 */
export function servirApi(plateforme: Plateforme, demande: Demande, chemin: string[]): unknown {
  const { methode, corps, requete } = demande;
  // Only two segments make the route, so an identifier can follow: "GET momo/demandes/42" matches
  // "GET momo/demandes", and 42 is read from `chemin[2]`.
  const route = `${methode} ${chemin.slice(0, 2).join("/")}`;
  if (chemin[0] === "acces") return acces(plateforme, demande, chemin.slice(1));
  if (route === "POST appairage") {
    // The code, not the caller, tells the establishment. When it names no device, the number
    // follows those already there: with three devices the next is "Poste 4".
    const { etablissementId, poste } = plateforme.consommerCode(String(corps.code));
    const nom =
      poste ??
      `Poste ${plateforme.etat.postes.filter((p) => p.etablissementId === etablissementId).length + 1}`;
    return plateforme.creerPoste(etablissementId, nom, adresseDemandee(requete));
  }
  if (route === "POST postes/jeton")
    return plateforme.jetonPoste(String(corps.posteId), String(corps.secret));

  if (chemin[0] === "carte") return servirCarte(plateforme, demande, chemin[1]);

  // From here on the establishment comes from the device behind the token, never from the body of
  // the request.
  const poste = plateforme.posteDuJeton(porteur(requete));
  // A function, because only some routes need a session; the others must answer without that
  // header.
  const exigerSession = () =>
    plateforme.utilisateurDeSession(
      poste,
      requete.headers["x-session-gestion"] as string | undefined,
    ) as IdPersonne;
  if (chemin[0] === "gestion")
    return new Gestion(plateforme, poste.etablissementId, exigerSession()).executer(chemin.slice(1), corps);
  switch (route) {
    case "POST sessions":
      return { session: plateforme.ouvrirSession(poste, String(corps.utilisateurId), String(corps.pin)) };
    case "GET momo/config":
      return {
        actif: true,
        fournisseur: "Simulateur de démonstration",
        simulation: true,
        operateurs: ["mtn", "orange", "mpesa", "mcx"],
      };
    case "POST momo/demandes":
      return plateforme.demanderMomo(corps);
    case "GET momo/demandes":
      return plateforme.etatMomo(String(chemin[2]));
    case "POST rapports/soiree": {
      // A field left out of the request becomes the text "undefined", since `String` converts
      // whatever it gets.
      const [jour, sujet, texte, parId] = ["jour", "sujet", "texte", "parId"].map((champ) =>
        String(corps[champ]),
      );
      plateforme.etat.rapports.push({
        etablissementId: poste.etablissementId,
        jour,
        sujet,
        texte,
        parId,
      } as never);
      plateforme.garder();
      const { parametres } = plateforme.fiche(poste.etablissementId) as {
        parametres?: { emailsRapport?: string[] };
      };
      return { envoye: parametres?.emailsRapport?.length ?? 0 };
    }
    case "POST poste/serveur-local":
      // Returns or throws before the lines below, so asking for a code leaves the stored report as
      // it was.
      if (chemin[2] === "appairage") {
        // No session is asked for: only the device that was entrusted with the local server gets a code.
        if (poste.consigne !== "actif")
          throw new Refuse(403, "interdit", "Le serveur local n’est pas confié à ce poste.");
        return { code: plateforme.creerCode(poste.etablissementId) };
      }
      poste.rapport = corps.rapport as typeof poste.rapport;
      // Comes before the reply, so a device that gives up gets no instruction back.
      if (corps.renoncer) poste.consigne = undefined;
      return { consigne: poste.consigne };
    case "POST poste/relais":
      // Called for its check alone; unlike the pairing of the local server, this code asks for a
      // management session.
      exigerSession();
      return { code: plateforme.creerCode(poste.etablissementId) };
  }
  throw new Refuse(404, "introuvable", "Adresse inconnue du serveur.");
}
