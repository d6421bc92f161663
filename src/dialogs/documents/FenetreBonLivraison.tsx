/*
 * Writes a delivery note for a sale: what leaves today, for whom and how, then saves and prints
 * it. Quantities sold, delivered and left are derived from the local data by `venteLivree`, and
 * read again at checking and at saving, since notes from other devices may arrive while the window
 * is open. The form stores just the quantities somebody typed; the other lines follow what
 * remains. The form's key makes the id of the note, and that same id is used to read the sale, to
 * number the note and to save it.
 */
import { Truck } from "lucide-react";
import { useMemo, useState } from "react";
import type { Livraison } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerDocument } from "@/devices/output/imprimerDocument";
import { SIGNES_MESURES } from "@/domain/catalogue/mesures";
import { clientDeFacture } from "@/domain/documents/clientDeFacture";
import {
  type EtatLigneLivree,
  numeroBonLivraison,
  quantiteLigne,
  texteQuantites,
  type VenteLivree,
  venteLivree,
} from "@/domain/documents/livraisons";
import { modeleBonLivraison } from "@/domain/documents/modeleBonLivraison";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { creerLivraison } from "@/writers/documents/devis";
import { sansVides } from "@/writers/ecriture";
import { BonsLivraison } from "./BonsLivraison";

/** By line, where somebody typed. */
type Quantites = Readonly<Record<string, number | undefined>>;

/**
 * What the form holds as typed; texts are trimmed only when saved.
 */
interface Chargement {
  quantites: Quantites;
  client: string;
  adresse: string;
  transport: string;
  note: string;
}

/** All that remains, unless something else was typed. */
const quantiteLivree = ({ ligneId, reste }: EtatLigneLivree, quantites: Quantites): number | undefined =>
  reste > 0 && ligneId in quantites ? quantites[ligneId] : reste;

/**
 * The part of a line that the note copies, both for what leaves and for what was sold.
 */
const ligneDe = ({ ligneId, nom, mesure }: EtatLigneLivree) => ({ ligneId, nom, mesure });

/**
 * A field left blank counts as 0, and lines at 0 stay off the note. With 5 left and nothing typed
 * the line carries 5; with the field cleared it disappears.
 */
const lignesChargees = ({ etats }: VenteLivree, { quantites }: Chargement) =>
  etats
    .map((etat) => ({ ...ligneDe(etat), qte: quantiteLivree(etat, quantites) ?? 0 }))
    .filter(({ qte }) => qte > 0);

/**
 * Returns false when the note can be written, otherwise the reason. Suppose 6 were left and 6 was
 * typed, then a note of 3 arrives: 6 is more than the 3 now left, so it is refused. An untyped
 * line follows the remainder and cannot exceed it, and once nothing is left of a line, what was
 * typed for it is ignored.
 */
function refusQuantites(vente: VenteLivree, chargement: Chargement): string | false {
  // Another note may have arrived while this one is being written.
  const trop = vente.etats.filter((etat) => (quantiteLivree(etat, chargement.quantites) ?? 0) > etat.reste);
  if (trop.length)
    return traduire("Il ne reste à livrer que {articles}.", { articles: texteQuantites(trop, "reste") });
  // From here on the note is empty, and the tests only choose the words: nothing to deliver in
  // this sale, nothing entered, or nothing left.
  if (lignesChargees(vente, chargement).length) return false;
  if (!vente.etats.length) return traduire("Cette vente n’a rien à livrer.");
  return vente.etats.some(({ reste }) => reste > 0)
    ? traduire("Indiquez ce qui part aujourd’hui.")
    : traduire("Tout est déjà livré.");
}

/** The customer whom the sale names, or an earlier note. */
function clientDe({ ticket, commandeId, bons }: VenteLivree): NonNullable<Livraison["client"]> {
  // A sale without a ticket is looked up through its order alone.
  const trouve = clientDeFacture(donneesLocales.getState(), ticket ?? { commandes: [commandeId] });
  // Of the earlier notes, the last in the list that names a customer is taken; failing that, an
  // empty name leaves the field to be filled in.
  if (!trouve) return bons.findLast(({ client }) => client)?.client ?? { nom: "" };
  // `objet` is taken out because the rest is copied into the customer of the note.
  const { objet: _objet, ...client } = trouve;
  return client;
}

interface ProprietesLigne {
  etat: EtatLigneLivree;
  /**
   * Undefined when the field was cleared, which is not the same as never typed.
   */
  quantite: number | undefined;
  /**
   * A cleared field is stored as undefined under its line, and the key still counts as typed: the
   * field stays blank instead of filling again with all that remains.
   */
  onChange: (quantite: number | undefined) => void;
}

/**
 * A line with nothing left has no field, just the words that say so.
 */
const LigneChargee = ({ etat, quantite, onChange }: ProprietesLigne) => {
  const { nom, vendu, livre, reste } = etat;
  return (
    <li className="flex items-center gap-3 py-2.5">
      <span className="min-w-0 flex-1">
        <span className="block font-medium wrap-anywhere">{nom}</span>
        <span className="chiffres text-xs text-encre-3">
          {joindre(
            traduire("Vendu : {n}", { n: quantiteLigne(vendu, etat) }),
            livre > 0 && traduire("Déjà livré : {n}", { n: quantiteLigne(livre, etat) }),
          )}
        </span>
      </span>
      {reste > 0 ? (
        <SaisieDecimale
          aria-label={traduire("Livré ce jour : {nom}", { nom })}
          valeur={quantite}
          onChange={onChange}
          suffixe={etat.mesure && SIGNES_MESURES[etat.mesure]}
          className="w-28"
        />
      ) : (
        <span className="text-petit text-succes">{traduire("Tout est livré")}</span>
      )}
    </li>
  );
};

/** Two devices out of touch have each written a note. */
const AvisEnTrop = ({ etats }: { etats: readonly EtatLigneLivree[] }) => (
  <Encart ton="alerte">
    {traduire("Livré en trop : {articles}.", {
      articles: texteQuantites(etats, "enTrop"),
    })}
  </Encart>
);

interface Proprietes {
  commandeId: string;
  onFermer: () => void;
}

/** Writes what leaves now of a sale, and prints it for both parties to sign. */
export function FenetreBonLivraison({ commandeId, onFermer }: Proprietes) {
  // Always reads the store as it is now. The key gives the id under which this note is saved; it
  // is empty on opening, before the form exists.
  const lire = (cle = "") => venteLivree(donneesLocales.getState(), commandeId, `livraison:${cle}`);
  // Read once, on opening, so that later data do not replace what is being typed. Name and address
  // become fields; the customer's other details wait here and go back into the note when it is
  // saved.
  const [{ adresse = "", ...client }] = useState(() => clientDe(lire()));
  const formulaire = useFormulaire<Chargement>({
    depart: () => ({
      quantites: {},
      client: client.nom,
      adresse,
      transport: "",
      note: "",
    }),
    // Checks against a fresh reading, not against the quantities on the screen. An address alone
    // is refused, but a note without name or address is accepted.
    verifier: (chargement, cle) => ({
      quantites: refusQuantites(lire(cle), chargement),
      client:
        !chargement.client.trim() &&
        !!chargement.adresse.trim() &&
        traduire("Indiquez le nom : l’adresse s’imprime dessous."),
    }),
    // The sale is read before the note is written, and the steps below rely on that: `vente` still
    // describes what was left without this note. If the writing fails, nothing is printed and the
    // window is not closed.
    enregistrer: async (chargement, cle) => {
      const id = `livraison:${cle}` as const;
      const vente = lire(cle);
      // A blank text becomes undefined, so the note does not store empty strings.
      const texte = (champ: "client" | "adresse" | "transport" | "note") =>
        chargement[champ].trim() || undefined;
      const nom = texte("client");
      // The number is computed from the other notes, leaving out any already saved under this id,
      // so that saving again with the same key does not take a further number. Without a ticket on
      // the sale, its number comes from the last note that has one. `vendues` keeps all the lines
      // of the sale, even those that do not leave today.
      const bon = await creerLivraison(
        {
          numero: numeroBonLivraison(donneesLocales.getState().livraisons.filter(({ _id }) => _id !== id)),
          commandeId: vente.commandeId,
          ticket: vente.ticket?.numero ?? vente.bons.findLast(({ ticket }) => ticket)?.ticket,
          client: nom ? sansVides({ ...client, nom, adresse: texte("adresse") }) : undefined,
          lignes: lignesChargees(vente, chargement),
          vendues: vente.etats.map((etat) => ({ ...ligneDe(etat), qte: etat.vendu })),
          transport: texte("transport"),
          note: texte("note"),
          parId: auteurCourant(),
        },
        id,
      );
      // The next note takes its number and its quantities from what this one left.
      await relireDonnees();
      // `vente.bons` dates from before the saving, hence the new note added at its end.
      imprimerDocument(modeleBonLivraison(reglagesEtablissement(), bon, [...vente.bons, bon]));
      // Both sums cover the whole sale: with 6 and 2.5 left and a note of 6, 2.5 remains to
      // deliver. Rounded, because decimal sums such as 0.1 + 0.2 are not exact and a tiny
      // difference would pass for goods still to deliver.
      const reste = arrondiQuantite(sommeChamp(vente.etats, "reste") - sommeChamp(bon.lignes, "qte"));
      notifier(traduire("Bon de livraison {numero}", { numero: bon.numero }), {
        detail:
          reste > 0
            ? traduire("Reste à livrer : il apparaît dans Devis › À livrer.")
            : traduire("Tout est livré."),
      });
      onFermer();
    },
  });
  const donnees = useListes();
  // Follows the form, so that the sale on the screen is read with the same note id as at checking
  // and saving.
  const cle = useValeurs(formulaire, () => formulaire.cle());
  // Computed again when the data change: a note that arrives from elsewhere updates the untyped
  // quantities while the window is open.
  const { ticket, bons, etats } = useMemo(
    () => venteLivree(donnees, commandeId, `livraison:${cle}`),
    [donnees, commandeId, cle],
  );
  // Lines of which more was delivered than sold; they bring up a warning but do not prevent a new
  // note for the others.
  const enTrop = etats.filter((etat) => etat.enTrop > 0);
  const facultatif = traduire("Facultatif.");
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={Truck}
      titre={traduire("Bon de livraison")}
      description={joindre(
        ticket && traduire("Ticket {numero}", { numero: ticket.numero }),
        bons.length > 0 && traduirePluriel(bons.length, "{n} bon déjà émis", "{n} bons déjà émis"),
      )}
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} onAnnuler={onFermer}>
          {traduire("Enregistrer et imprimer")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire}>
        {enTrop.length > 0 && <AvisEnTrop etats={enTrop} />}
        <ChampDe groupe de={formulaire} nom="quantites" libelle={traduire("Livré ce jour")}>
          {({ valeur: quantites, onChange }) => (
            <ul className="divide-y divide-trait">
              {etats.map((etat) => (
                <LigneChargee
                  key={etat.ligneId}
                  etat={etat}
                  quantite={quantiteLivree(etat, quantites)}
                  onChange={(quantite) => onChange({ ...quantites, [etat.ligneId]: quantite })}
                />
              ))}
            </ul>
          )}
        </ChampDe>
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe de={formulaire} nom="client" libelle={traduire("Nom du client")}>
            {(champ) => <SaisieTexte {...champ} maxLength={80} />}
          </ChampDe>
          <ChampDe de={formulaire} nom="adresse" libelle={traduire("Adresse de livraison")} aide={facultatif}>
            {(champ) => <SaisieTexte {...champ} maxLength={120} />}
          </ChampDe>
          <ChampDe
            de={formulaire}
            nom="transport"
            libelle={traduire("Transport")}
            aide={traduire("Chauffeur, véhicule, tricycle.")}
          >
            {(champ) => <SaisieTexte {...champ} maxLength={80} />}
          </ChampDe>
          <ChampDe de={formulaire} nom="note" libelle={traduire("Note")} aide={facultatif}>
            {(champ) => <SaisieTexte {...champ} maxLength={200} />}
          </ChampDe>
        </div>
      </CadreFormulaire>
      {bons.length > 0 && (
        <SectionFormulaire titre={traduire("Bons déjà émis")} className="mt-5">
          <BonsLivraison bons={bons} />
        </SectionFormulaire>
      )}
    </Fenetre>
  );
}
