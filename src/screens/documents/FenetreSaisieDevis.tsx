/*
 * Lets a seller write a new quote, change an existing one or begin from a copy, then saves it and
 * opens its window. One form object holds the values; the sections, the total and the preview each
 * read from it what they need. Saving looks the quote up again in the local data, chooses between
 * changing and creating, reloads the data and only then moves on. The key given to the save is
 * what ties a repeated try to the document of the first.
 */
import { FilePenLine } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { allerAuxArticles } from "@/dialogs/documents/AjoutArticleDevis";
import { ArticlesDevis } from "@/dialogs/documents/ArticlesDevis";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { listeDevis, netDevis, numeroDevis, valableJusquau } from "@/domain/documents/devis";
import {
  champsDevis,
  type DevisSaisi,
  lignesDevis,
  refusDevis,
  valeursDevis,
} from "@/domain/documents/devisSaisi";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import { creerDevis, modifierDevis } from "@/writers/documents/devis";
import { refuserReprise } from "@/writers/ecriture";
import { ApercuDevis } from "./ApercuDevis";
import { ChampsClientDevis } from "./ChampsClientDevis";
import type { SuiteFenetre } from "./fenetres";

interface ProprietesSection {
  /**
   * The form shared by the sections. They read it through `useValeurs` instead of receiving copies
   * of the values.
   */
  de: Formulaire<DevisSaisi>;
}

/**
 * The footer, the notification and the preview share this function, so they show the same net for
 * the same input.
 */
const netSaisi = ({ lignes, remise }: DevisSaisi): number =>
  netDevis({ lignes: lignesDevis(lignes), remise });

interface Proprietes extends SuiteFenetre {
  /** The quote to change, or one to begin another with. */
  devisId?: string;
  /**
   * Read only if `devisId` leads to no quote. The copy is saved under an id of its own, and the
   * model is left as it was.
   */
  modeleId?: string;
}

/** A quote as it is written, in front of the client. */
export function FenetreSaisieDevis({ devisId, modeleId, onFermer, ouvrir }: Proprietes) {
  // Server time taken once, at opening. It stands as the creation date of a new quote in the
  // preview and the validity text, which would otherwise shift between renders.
  const [maintenant] = useState(() => new Date(maintenantServeur()).toISOString());
  // Reads the store at the moment of the call, without subscribing to it. That is why the save can
  // call it again and see what has changed since the window opened.
  const trouver = (voulu = "") =>
    indexerParId(listeDevis(donneesLocales.getState(), jourLocal(maintenant), fuseauEtablissement())).get(
      voulu,
    );
  // Fixed at opening, so that data arriving meanwhile doesn't replace the quote under the hands of
  // the person typing.
  const [devis] = useState(() => trouver(devisId));
  // For a new quote this number is provisional, used for the preview; the save works out its own.
  const [numero] = useState(() => devis?.numero ?? numeroDevis(donneesLocales.getState().devisInitiaux));

  const formulaire = useFormulaire<DevisSaisi>({
    // The quote to change comes first, then the model; with neither, `valeursDevis` gets undefined
    // and gives the values of a new quote.
    depart: () => valeursDevis(devis ?? trouver(modeleId), nouvelId),
    verifier: (saisi) => refusDevis(saisi, formaterMontant),
    enregistrer: async (saisi, cle) => {
      // A new quote takes its id from the key of the save: with the key "k1" it becomes
      // "proforma:k1". A second try with the same key therefore aims at the same document instead
      // of making another.
      const id = (devisId as `proforma:${string}`) ?? `proforma:${cle}`;
      const champs = champsDevis(saisi);
      const montant = formaterMontant(netSaisi(saisi));
      // Written by a try that seemed to have failed, it is there to be changed.
      const present = trouver(id);
      // Concerns new quotes alone. When changing one, finding it already there is the normal case.
      if (!devisId) refuserReprise(cle, present);
      // The status is read again at this point because the quote may have been sold while the form
      // was open. Throwing before the first write leaves the sold quote as it is.
      if (present?.statut === "vendu")
        throw new Error(traduire("Ce devis a été vendu entre-temps : dupliquez-le pour le modifier."));
      // The choice rests on what the data holds, not on `devisId`: a new quote already written by
      // an earlier try is changed too.
      if (present) {
        await modifierDevis(present, champs, auteurCourant(), `proforma_modif:${cle}`);
        notifier(traduire("Devis modifié"), { detail: joindre(present.numero, montant) });
      } else {
        // Computed again because other quotes may have been numbered since the window opened. The
        // notification quotes the number of the created document for the same reason.
        const suivant = numeroDevis(donneesLocales.getState().devisInitiaux);
        const cree = await creerDevis({ ...champs, numero: suivant }, auteurCourant(), id);
        notifier(traduire("Devis {numero} enregistré", { numero: cree.numero }), {
          detail: joindre(champs.client.entreprise || champs.client.nom, montant),
        });
      }
      // Must come before `ouvrir`: the next window finds the quote by id in the local lists, and
      // shows nothing if it isn't there.
      await relireDonnees();
      ouvrir({ genre: "devis", devisId: id });
    },
  });
  const large = useEcranLarge();
  return (
    <Fenetre
      forme="panneau"
      taille="plein"
      icone={FilePenLine}
      titre={devis ? traduire("Devis {numero}", { numero }) : traduire("Nouveau devis")}
      onFermer={onFermer}
      pied={
        <>
          <Total de={formulaire} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="">
            {traduire("Enregistrer le devis")}
          </PiedFormulaire>
        </>
      }
    >
      <div className="grid grid-cols-[minmax(0,1fr)] gap-6 lg:grid-cols-[minmax(0,6fr)_minmax(0,5fr)]">
        <CadreFormulaire de={formulaire} className="flex min-w-0 flex-col gap-5">
          <ChampsClientDevis de={formulaire} onSuite={allerAuxArticles} />
          <ArticlesDevis de={formulaire} />
          <Conditions de={formulaire} creeLe={devis?.creeLe ?? maintenant} />
        </CadreFormulaire>
        {large && <Apercu de={formulaire} numero={numero} creeLe={devis?.creeLe ?? maintenant} />}
      </div>
    </Fenetre>
  );
}

/**
 * Subscribes to the net and to the number of lines, not to the whole input. `role="status"` lets
 * screen readers announce the new total without taking the focus.
 */
function Total({ de }: ProprietesSection) {
  const net = useValeurs(de, netSaisi);
  const nombre = useValeurs(de, ({ lignes }) => lignes.length);
  return (
    <p role="status" className="chiffres mr-auto text-petit text-encre-2">
      <strong className="text-titre text-encre">
        {traduire("Total : {montant}", { montant: formaterMontant(net) })}
      </strong>{" "}
      <span className="whitespace-nowrap">{traduirePluriel(nombre, "{n} ligne", "{n} lignes")}</span>
    </p>
  );
}

/**
 * Common durations in days, offered as shortcuts; the field beside them takes others, up to 365.
 */
const VALIDITES = [7, 15, 30, 60];

function Conditions({ de, creeLe }: ProprietesSection & { creeLe: string }) {
  // The gross amount before discount is the base of the percentage shortcuts. With 20000, the 5 %
  // choice puts 1000 in the field and the 10 % one 2000: what is stored is the rounded amount, not
  // the rate.
  const brut = useValeurs(de, ({ lignes }) => sommeDe(lignesDevis(lignes), montantLigne));
  const remise = useValeurs(de, (valeurs) => valeurs.remise);
  // An empty or zero duration counts as one day here, so the help text still has a date to show
  // while the field is being retyped.
  const jours = useValeurs(de, ({ validiteJours }) => validiteJours || 1);
  return (
    <>
      <ChampDe
        de={de}
        nom="remise"
        libelle={traduire("Remise")}
        aide={traduire("Montant ; à la vente, selon les droits, un gérant la valide.")}
      >
        {(champ) => (
          <span className="flex flex-wrap items-center gap-2">
            <SaisieSomme {...champ} className="w-40" />
            <ChoixRapides
              options={[5, 10].map((taux) => ({
                libelle: traduire("{n} %", { n: taux }),
                valeur: Math.round((brut * taux) / 100),
              }))}
              actif={remise || undefined}
              onChoisir={champ.onChange}
            />
          </span>
        )}
      </ChampDe>
      <ChampDe
        de={de}
        nom="validiteJours"
        libelle={traduire("Validité en jours")}
        aide={traduire("Jusqu’au {date}.", {
          date: dateLongue(valableJusquau(creeLe, jours, fuseauEtablissement())),
        })}
      >
        {(champ) => (
          <span className="flex flex-wrap items-center gap-2">
            <SaisieDecimale {...champ} decimales={0} max={365} className="w-20" />
            <ChoixRapides
              options={VALIDITES.map((n) => ({ libelle: traduire("{n} jours", { n }), valeur: n }))}
              actif={jours}
              onChoisir={champ.onChange}
            />
          </span>
        )}
      </ChampDe>
      <ChampDe
        de={de}
        nom="note"
        libelle={traduire("Note")}
        aide={traduire("Imprimée sur le devis : délais, conditions de livraison, de paiement.")}
      >
        {(champ) => <SaisieLongue {...champ} maxLength={300} />}
      </ChampDe>
    </>
  );
}

/** The paper as it will be, once the keys leave the device time for it. */
function Apercu({ de, numero, creeLe }: ProprietesSection & { numero: string; creeLe: string }) {
  // While React works on the deferred value, this keeps the previous input, so typing isn't held
  // up by drawing the paper.
  const saisi = useDeferredValue(useValeurs(de, (valeurs) => valeurs));
  // The preview names the person signed in, who is writing the quote.
  const vendeur = useUtilisateur()?.nom ?? "";
  // Builds what `ApercuDevis` needs from unsaved input: the duration becomes an end date, a client
  // without a name is shown as "Client", and lines still unnamed stay off the paper. The memo
  // returns the same object as long as the deferred input hasn't changed.
  const devis = useMemo(() => {
    const { validiteJours, client, ...champs } = champsDevis(saisi);
    return {
      ...champs,
      numero,
      creeLe,
      brut: sommeDe(champs.lignes, montantLigne),
      net: netSaisi(saisi),
      client: { ...client, nom: client.nom || traduire("Client") },
      lignes: champs.lignes.filter(({ nom }) => nom),
      valideJusquau: valableJusquau(creeLe, validiteJours, fuseauEtablissement()),
    };
  }, [saisi, numero, creeLe]);
  return <ApercuDevis devis={devis} vendeur={vendeur} />;
}
