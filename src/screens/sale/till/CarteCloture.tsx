/*
 * Lets a cashier count the drawer and the closing balance of each account, shows the gaps with
 * what was expected, and leads to the window that closes the till. What is typed lives in
 * useComptage, which mirrors it on the device; accounts, gaps and the reason that blocks closing
 * are derived from it at each render. Warnings about open bills and other pending matters stand
 * above the count but do not block it. The confirmation window receives the cleaned count, and
 * onCloturee is handed on to it.
 */
import { Calculator, ChevronDown, LockKeyhole, TriangleAlert } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { AlerteEcart, couleurEcart, EspecesAttendues, OrigineEspeces } from "@/dialogs/till/BilanCaisse";
import { LienComptage } from "@/dialogs/till/FormulaireFondCaisse";
import type { BilanSession } from "@/domain/till/bilanSession";
import { montantMaxSolde } from "@/domain/till/comptageTiroir";
import { type LigneCompteSession, recusFermeture } from "@/domain/till/encaissementsParCompte";
import { type AdditionOuverte, additionsOuvertes } from "@/domain/till/transactionsCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { PlaceSaisie } from "@/ui/blocks/saisiesGardees";
import { Champ, ChampTexteLong } from "@/ui/forms/Champ";
import { suivreEntree } from "@/ui/forms/entree";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { classes, TONS_PASTILLE } from "@/ui/theme/classes";
import { AcomptesContredits } from "./AcomptesContredits";
import { autresSessionsOuvertes } from "./cloturerCaisse";
import { comptesSession } from "./comptesSession";
import { FenetreCloturerCaisse } from "./FenetreCloturerCaisse";
import { TropPercus } from "./TropPercus";
import { VentesSansTicket } from "./VentesSansTicket";

interface Proprietes {
  bilan: BilanSession;
  onCloturee: () => void;
}

/**
 * comptees stays undefined until something is counted, which differs from 0, an empty drawer.
 * soldes is keyed by account, and a field that was emptied leaves an undefined value behind.
 */
interface Comptage {
  comptees?: number;
  soldes: Readonly<Record<string, number | undefined>>;
  note: string;
  /** Of the till then: amounts counted before a further sale have to be counted again. */
  etat: string;
}

/** Kept on the device: whoever goes to see a bill that is still open, or is interrupted, finds the count again. */
function useComptage({ session, attendues, encaisse }: BilanSession) {
  // A fingerprint of the till: 25 000 expected and 40 000 taken give "25000 40000". A change in
  // either figure makes another text.
  const etat = `${attendues} ${encaisse}`;
  // Built in the initialiser so that one place serves the whole life of the card, under a key of
  // its own for each session.
  const [place] = useState(() => new PlaceSaisie("comptage", { session: session._id }));
  // Read once, when the card mounts. If the fingerprint still matches, the whole count comes back;
  // if expected cash went from 25 000 to 27 000 meanwhile, the amounts are dropped and only the
  // note is kept, as a sale does not make it wrong.
  const [comptage, setComptage] = useState<Comptage>(() => {
    const connu = place.lire()?.valeurs as Comptage | undefined;
    return connu?.etat === etat ? connu : { soldes: {}, note: connu?.note ?? "", etat };
  });
  // Takes only the fields that change and merges them into the rest, so typing a note does not
  // lose the amounts. A nested record such as soldes is replaced whole: the caller has to spread
  // the former one.
  const changer = (champs: Partial<Comptage>) => {
    const change = { ...comptage, ...champs, etat };
    // Kept on the device at each change and not at the end, since the card may be left at any
    // moment.
    place.garder({ cle: session._id, valeurs: change });
    setComptage(change);
  };
  return { ...comptage, changer };
}

/** Counting the drawer and the accounts at the end of the service. */
export function CarteCloture({ bilan, onCloturee }: Proprietes) {
  const { session, attendues } = bilan;
  const donnees = useListes();
  const { comptees, soldes: saisies, note, changer } = useComptage(bilan);
  const [confirmation, setConfirmation] = useState(false);

  // Drops the emptied fields, so that a missing balance is not taken for a number: { a: 500, b:
  // undefined } becomes { a: 500 }. A typed 0 stays, as it is a real balance.
  const soldes = Object.fromEntries(
    Object.entries(saisies).flatMap(([cle, valeur]) => (valeur === undefined ? [] : [[cle, valeur]])),
  );
  // The typed balances go in here, and each line comes out with its closing balance and gap, so
  // the gaps follow the typing.
  const { lignes, encaissements } = comptesSession(donnees, session, soldes);
  const recus = recusFermeture(lignes, encaissements);
  // Tests the typed balances and also the amounts that recusFermeture derives from them. The
  // absolute value catches large negative amounts too; an amount equal to the limit passes, and
  // the limit depends on the currency of the establishment.
  const trop = [...Object.values(soldes), ...Object.values({ ...recus.momo, ...recus.recus })].some(
    (montant) => Math.abs(montant) > montantMaxSolde(deviseEtablissement()),
  );
  // The first reason that applies wins: cash not counted, then a balance too large, then an
  // account without its closing balance. When none does, the value is false. The test is against
  // undefined and null, so a drawer or an account counted at 0 is accepted.
  const manque =
    (comptees === undefined && traduire("Comptez d’abord les espèces du tiroir.")) ||
    (trop && traduire("Un solde est trop grand.")) ||
    (lignes.some(({ cloture }) => cloture === null) &&
      traduire("Indiquez aussi le solde de clôture de chaque compte."));
  // Serves twice: its cashiers are named in the warning about open bills, and its length tells
  // below the button whether this is the last till of the day.
  const autres = autresSessionsOuvertes(donnees, session);
  // Not narrowed to this session: the bills come from the whole data, which is why the warning can
  // offer to leave them to another till.
  const additions = additionsOuvertes(donnees);

  // The count is tested again beside the confirmation flag, which narrows its type for the window
  // and for the gap. The note is trimmed only when handed over: doing so while typing would eat
  // the space between two words.
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Calculator}
        titre={traduire("Clôture de caisse")}
        sousTitre={traduire("Comptez le tiroir en fin de service")}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the keys of its fields */}
      <div onKeyDown={(touche) => suivreEntree(touche, "", false)} className="flex flex-col gap-4 p-4">
        {additions.length > 0 && (
          <AlerteAdditions
            additions={additions}
            caissiers={autres.map(({ caissierId }) => nomUtilisateur(donnees, caissierId))}
          />
        )}
        <TropPercus sessionId={session._id} />
        <AcomptesContredits sessionId={session._id} />
        <VentesSansTicket />
        <EspecesAttendues bilan={bilan} />
        <div>
          <div className="-mt-2 flex min-h-10 items-center justify-between gap-3">
            <span className="text-petit font-medium text-encre-2">{traduire("Espèces comptées")}</span>
            <LienComptage onTotal={(total) => changer({ comptees: total })} />
          </div>
          <SaisieMontant
            grand
            aria-label={traduire("Espèces comptées")}
            valeur={comptees}
            onChange={(valeur) => changer({ comptees: valeur })}
          />
        </div>
        {/* Stands there before the count, which moves nothing under the finger. */}
        {comptees === undefined ? (
          <Encart ton="neutre">{traduire("L’écart s’affiche ici dès le comptage.")}</Encart>
        ) : (
          <AlerteEcart ecart={comptees - attendues} />
        )}
        <dl className="-mt-2">
          <OrigineEspeces bilan={bilan} />
        </dl>
        {lignes.length > 0 && (
          <section className="flex flex-col gap-3 border-t border-trait pt-4">
            <div>
              <h3 className="text-sm font-semibold">{traduire("Soldes de clôture")}</h3>
              <p className="mt-0.5 text-xs leading-4.5 text-encre-3">
                {traduire(
                  "Le solde affiché maintenant sur chaque compte (téléphone marchand…), comparé au solde attendu.",
                )}
              </p>
            </div>
            {lignes.map((ligne) => (
              <Champ key={ligne.cle} libelle={ligne.libelle} aide={<AideSolde ligne={ligne} />}>
                <SaisieMontant
                  valeur={saisies[ligne.cle]}
                  onChange={(valeur) => changer({ soldes: { ...saisies, [ligne.cle]: valeur } })}
                />
              </Champ>
            ))}
          </section>
        )}
        <ChampTexteLong
          libelle={traduire("Note pour la comptabilité (facultatif)")}
          aide={traduire("Lue par le comptable à la clôture de la journée.")}
          placeholder={traduire("Ex. : un billet de 10 000 douteux, un client paie demain…")}
          valeur={note}
          onChange={(texte) => changer({ note: texte })}
          max={500}
          lignes={2}
        />
        <div className="flex flex-col gap-2">
          <Bouton
            variante="principal"
            taille="lg"
            icone={LockKeyhole}
            manque={manque}
            onClick={() => setConfirmation(true)}
          >
            {traduire("Clôturer et imprimer")}
          </Bouton>
          <p className="text-center text-xs leading-4.5 text-encre-3">
            {autres.length
              ? traduirePluriel(
                  autres.length,
                  "Encore {n} autre caisse ouverte ce jour.",
                  "Encore {n} autres caisses ouvertes ce jour.",
                )
              : traduire("Dernière caisse ouverte : une fois fermée, la journée peut être clôturée.")}
          </p>
        </div>
      </div>
      {confirmation && comptees !== undefined && (
        <FenetreCloturerCaisse
          bilan={bilan}
          lignes={lignes}
          comptage={{ comptees, soldes, note: note.trim() }}
          additions={additions.length}
          onCloturee={onCloturee}
          onFermer={() => setConfirmation(false)}
        />
      )}
    </CadreCarte>
  );
}

/**
 * The help under a balance field: what the account should hold, then the gap. A null gap, unlike
 * 0, prints no text, but the line keeps its minimum height so that the fields below do not jump
 * when a balance is typed.
 */
function AideSolde({ ligne }: { ligne: LigneCompteSession }) {
  // Fees are shown only above 0. A gap of 0 reads as right, any other is shown with its sign and
  // coloured by couleurEcart.
  const { ouverture, mouvements, attendu, frais, ecart } = ligne;
  return (
    <>
      {traduire("Ouverture {ouverture} · mouvements nets {mouvements} · attendu {attendu}", {
        ouverture: montantDansPhrase(ouverture),
        mouvements: montantSigne(mouvements),
        attendu: montantDansPhrase(attendu),
      })}
      {frais > 0 && ` · ${traduire("frais {montant}", { montant: montantDansPhrase(frais) })}`}
      <strong className={classes("block min-h-4.5 font-semibold", ecart !== null && couleurEcart(ecart))}>
        {ecart === 0
          ? traduire("Juste")
          : ecart !== null && traduire("Écart {montant}", { montant: montantSigne(ecart) })}
      </strong>
    </>
  );
}

/**
 * An empty caissiers selects the other advice: with no till left to take the bills over, they pass
 * to the next day.
 */
interface ProprietesAlerte {
  additions: readonly AdditionOuverte[];
  /** Those whose tills stay open. */
  caissiers: readonly string[];
}

/** One line, until somebody wants to know which. */
function AlerteAdditions({ additions, caissiers }: ProprietesAlerte) {
  // A native details element opens and closes by itself, so no state is needed. The summary adds
  // up what is left to pay: bills of 15 000 and 1 800 show 16 800.
  return (
    <details className={classes("rounded-xl text-petit ring-1 ring-inset", TONS_PASTILLE.alerte)}>
      <summary className="flex min-h-11 cursor-pointer items-center gap-2.5 px-3.5 py-2 font-semibold">
        <TriangleAlert className="size-4 shrink-0" />
        <span className="min-w-0 flex-1">
          {traduirePluriel(
            additions.length,
            "{n} vente encore ouverte · {montant} à payer",
            "{n} ventes encore ouvertes · {montant} à payer",
            { montant: montantDansPhrase(sommeDe(additions, ({ reste }) => reste)) },
          )}
        </span>
        <ChevronDown className="size-4 shrink-0 in-[[open]]:rotate-180" />
      </summary>
      <div className="px-3.5 pb-3">
        <ul className="max-h-60 overflow-y-auto text-encre">
          {additions.map(({ commande, nom, serveur, reste }) => (
            <li key={commande._id} className="flex justify-between gap-3 py-0.5">
              <span className="min-w-0">{joindre(nom, serveur)}</span>
              <Montant valeur={reste} className="shrink-0 font-medium" />
            </li>
          ))}
        </ul>
        <p className="mt-1.5 text-encre-2">
          {caissiers.length
            ? traduire("Encaissez-les avant de fermer, ou laissez-les à la caisse de {nom}.", {
                nom: caissiers.join(", "),
              })
            : traduire(
                "Encaissez-les avant de fermer : sinon elles passent sur la journée suivante. Signalez-le dans la note.",
              )}
        </p>
        <LienBouton to="/salle" taille="sm" className="mt-2">
          {traduire("Voir la salle")}
        </LienBouton>
      </div>
    </details>
  );
}
