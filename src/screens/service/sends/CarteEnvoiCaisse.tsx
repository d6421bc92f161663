/*
 * Shows what servers have sent to the till and lets the cashier answer: print a bill that was
 * asked for, or accept or refuse an order. The card picks its body from the nature of the send,
 * while a slimmer strip offers the same printing above an order already on screen. Both printing
 * views share one hook. An order is sorted against current data on each render, and only the kept
 * articles count towards the total and towards whether it can be accepted.
 */
import { ClipboardList, Printer, Receipt } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { premierMot } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import {
  articlesDejaPartis,
  type EnvoiEnAttente,
  motifsRefusEnvoi,
  routeTableEnvoi,
  trierArticlesEnvoi,
} from "@/domain/service/envoisCaisse";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { libelleDejaPartis } from "@/writers/service/envoisCaisse";
import { BoutonsDemande, CadreDemande, LigneDemande } from "./CadreDemande";
import { imprimerEtSignaler } from "./imprimerAddition";
import { ReponseDemande } from "./ReponseDemande";
import { refuserEnvoi, validerEnvoi } from "./traiterEnvoi";

interface Proprietes {
  envoi: EnvoiEnAttente;
  /** Among other content, which frames it. */
  compacte?: boolean;
}

/** One send that waits at the till, with what the till can do about it. */
export function CarteEnvoiCaisse({ envoi, compacte = false }: Proprietes) {
  // The sender may be unknown; the avatar then falls back to an empty role.
  const { nature, parId, table, creeLe } = envoi;
  // Subscribes to the users alone, so a change elsewhere in the store does not render this card
  // again by itself.
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  const { nom } = auteurNomFonction({ utilisateurs }, parId);
  // Decides icon, tone, wording and body together. The two bodies are separate components, so each
  // runs only the hooks it needs.
  const addition = nature === "addition";
  return (
    <CadreDemande
      icone={addition ? Receipt : ClipboardList}
      ton={addition ? "alerte" : "laiton"}
      bordee={compacte}
      compacte={compacte}
      titre={table}
      detail={
        <p className="flex items-start gap-1.5">
          <AvatarRole nom={nom} role={indexerParId(utilisateurs).get(parId ?? "")?.role ?? ""} taille="xs" />
          <span className="min-w-0 pt-0.5">
            {addition
              ? traduire("{serveur} demande l’addition", { serveur: nom })
              : traduire("Pris par {nom}", { nom })}
          </span>
        </p>
      }
      heure={
        <time dateTime={creeLe} className="chiffres text-petit leading-5 text-encre-3">
          {formaterHeure(creeLe)}
        </time>
      }
    >
      {addition ? <DemandeAddition envoi={envoi} /> : <CommandeAValider envoi={envoi} />}
    </CadreDemande>
  );
}

/**
 * The busy flag belongs to each caller: a strip and a card for the same send do not show each
 * other's printing.
 */
function useImpression({ principale }: EnvoiEnAttente) {
  const caissier = useUtilisateur();
  const { occupe, ecrire } = useEcriture();
  return {
    occupe,
    // Does nothing without a signed-in user, because the print is recorded under that person's id.
    imprimer: () => caissier && ecrire(() => imprimerEtSignaler(principale, caissier._id)),
  };
}

/** Above the order that it is about, which stays in sight. */
export function AdditionDemandee({ envoi }: { envoi: EnvoiEnAttente }) {
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  // The strip has little room, so only the first word of this name is shown.
  const { nom } = auteurNomFonction({ utilisateurs }, envoi.parId);
  const { occupe, imprimer } = useImpression(envoi);
  return (
    <div className="flex items-center gap-2 rounded-lg border border-alerte/50 py-1 pr-1 pl-3 text-petit font-medium">
      <Receipt className="size-4 shrink-0 text-alerte" />
      <span className="min-w-0 flex-1">
        {traduire("{serveur} demande l’addition", { serveur: premierMot(nom) })}
      </span>
      <Bouton variante="principal" taille="sm" icone={Printer} chargement={occupe} onClick={imprimer}>
        {traduire("Imprimer")}
      </Bouton>
    </div>
  );
}

function DemandeAddition({ envoi }: { envoi: EnvoiEnAttente }) {
  const naviguer = useNavigate();
  // The selector returns the amount itself, which is compared by value: the card renders again
  // when the net changes, not on each change to the order.
  const net = useStore(donneesLocales, (donnees) => totauxCommande(donnees, envoi.principale).net);
  const { occupe, imprimer } = useImpression(envoi);
  return (
    <>
      <p className="chiffres mt-3 text-titre font-semibold">
        {traduire("Total : {montant}", { montant: montantDansPhrase(net) })}
      </p>
      <BoutonsDemande>
        <Bouton onClick={() => naviguer(routeTableEnvoi(envoi))}>{traduire("Ouvrir la table")}</Bouton>
        <Bouton variante="principal" icone={Printer} chargement={occupe} onClick={imprimer}>
          {traduire("Imprimer l’addition")}
        </Bouton>
      </BoutonsDemande>
    </>
  );
}

function CommandeAValider({ envoi }: { envoi: EnvoiEnAttente }) {
  const donnees = useListes();
  // The sorting below depends on the time as well as on the data, so it is refreshed every minute.
  const maintenant = useMaintenant(60_000);
  const caissier = useUtilisateur();
  const { occupe, ecrire } = useEcriture();
  const [refus, setRefus] = useState(false);
  // A send may carry no articles; the empty list then leaves nothing to keep, and accepting stays
  // disabled.
  const { articles = [], repriseDe, reglee } = envoi;
  // The kept articles must be the same objects as in the send, not copies. The list below looks
  // each article up by identity, and with copies every line would be struck through.
  const { gardes, retires } = trierArticlesEnvoi(donnees, envoi, maintenant);
  // Checked on the kept articles only, so one that is struck through cannot block the order. A
  // single match here disables accepting, and the cashier can then only refuse.
  const dejaPartis = articlesDejaPartis(donnees, repriseDe, gardes);

  // The reason is stored with the refusal under the cashier's id; without a signed-in user nothing
  // is written.
  const refuser = (motif: string) =>
    caissier && ecrire(() => refuserEnvoi(envoi, motif, caissier._id), traduire("Refus non enregistré"));
  // Passes the whole send, not the kept articles: what is shown here was sorted at render time and
  // may be up to a minute old.
  const valider = () =>
    caissier && ecrire(() => validerEnvoi(envoi, caissier._id), traduire("Commande non validée"));

  // Struck lines keep their own amount but stay out of the total. With lines of 2,000 and 1,500
  // and the second out of stock, both amounts appear and the total reads 2,000.
  return (
    <>
      <ul className="mt-3 flex flex-col gap-1.5 text-sm">
        {articles.map((article, rang) => (
          <LigneDemande
            key={rang}
            article={article}
            options={texteOptions(article.options)}
            retire={!gardes.includes(article)}
            montant={formaterMontant(montantLigne(article))}
          />
        ))}
      </ul>
      {retires.length > 0 && (
        <Encart ton="alerte" className="mt-3">
          {traduire("En rupture : {liste}. Les autres articles partiront seuls.", {
            liste: [...new Set(retires)].join(", "),
          })}
        </Encart>
      )}
      {dejaPartis.length > 0 && (
        <Encart ton="danger" className="mt-3">
          {libelleDejaPartis(dejaPartis)}
        </Encart>
      )}
      {reglee && (
        <Encart className="mt-3">
          {traduire(
            "L’addition a été réglée entre-temps : la commande ira sur l’addition ouverte de la table, ou une nouvelle.",
          )}
        </Encart>
      )}
      <div className="mt-3 flex items-baseline justify-between border-t border-trait pt-3">
        <span className="text-encre-2">{traduire("Total")}</span>
        <Montant valeur={sommeDe(gardes, montantLigne)} className="text-lg font-semibold" />
      </div>
      <ReponseDemande
        refus={refus}
        setRefus={setRefus}
        occupe={occupe}
        motifs={motifsRefusEnvoi()}
        onRefuser={refuser}
        libelleAccepter={traduire("Valider et envoyer en préparation")}
        acceptable={gardes.length > 0 && dejaPartis.length === 0}
        onAccepter={valider}
      />
    </>
  );
}
