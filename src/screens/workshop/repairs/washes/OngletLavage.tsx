/*
 * Shows the wash queue as columns by status, with the washers' shares of the day below. Jobs come
 * from the shared lists, narrowed by the search, and a card moves on by writing its next step and
 * reloading those lists, which places it in another column. Whatever needs a further answer, such
 * as adding a car, naming a washer or paying a share, is handed to the parent through `ouvrir`.
 * The percentage set in the lower card is kept on the device, where the payment window reads it
 * too.
 */
import { Banknote, Car, CircleX, Play, Plus, Sparkles } from "lucide-react";
import { niveauDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCourante, formaterHeure } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { partsLaveurs } from "@/domain/workshop/partsLaveurs";
import { parUrgence } from "@/domain/workshop/suiviTravail";
import { COLONNES_LAVAGE, texteVehiculePret } from "@/domain/workshop/tablesAtelier";
import { type EtatTravail, travailCorrespond, travauxEtat, travauxPresents } from "@/domain/workshop/travaux";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Montant } from "@/ui/blocks/Montant";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useEcriture } from "@/ui/forms/useEcriture";
import { etapeTravail } from "@/writers/workshop/travaux";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { attendCaisse, remettreObjet } from "../remettreObjet";
import { usePartLaveur } from "./partLaveur";

/** Cars to be washed, first come first served, and what the washers earned today. */
export function OngletLavage({ recherche, ouvrir }: ProprietesOnglet) {
  // The filter returns a new array, so sorting in place leaves the list it came from untouched.
  // The search applies before the columns are made, so their counts and the next car cover only
  // the jobs that match.
  const presents = travauxPresents(useListes())
    .filter((travail) => travail.lavage && travailCorrespond(travail, recherche))
    .sort(parUrgence);
  // The next thing to do is the one that stands out.
  const suivant = presents.find(({ statut }) => statut === "recu");
  return (
    <>
      <FinDeLigne>
        <Bouton
          variante={suivant ? "secondaire" : "principal"}
          icone={Plus}
          onClick={() => ouvrir({ genre: "lavage" })}
        >
          {traduire("Ajouter à la file")}
        </Bouton>
      </FinDeLigne>
      <div className="grid grid-cols-1 items-start gap-3 sm:grid-cols-3">
        {COLONNES_LAVAGE.map(({ id, statut, titre }) => {
          // Filtering keeps the order set above, so a column needs no sorting of its own.
          const siens = presents.filter((travail) => travail.statut === statut);
          return (
            <section key={id} aria-label={titre} className="flex flex-col gap-2 rounded-xl bg-surface-2 p-2">
              <h2 className="flex justify-between px-1.5 py-1 text-petit font-semibold">
                {titre}
                <span className="chiffres font-normal text-encre-3">{siens.length}</span>
              </h2>
              {siens.map((travail) => (
                <CarteLavage
                  key={travail._id}
                  travail={travail}
                  suivante={travail === suivant}
                  ouvrir={ouvrir}
                />
              ))}
              {!siens.length && <TexteVide>{traduire("Rien ici")}</TexteVide>}
            </section>
          );
        })}
      </div>
      <PartsDuJour ouvrir={ouvrir} />
    </>
  );
}

type Ouvrir = Pick<ProprietesOnglet, "ouvrir">;

interface ProprietesCarte extends Ouvrir {
  travail: EtatTravail;
  /** First in line. */
  suivante: boolean;
}

/**
 * The status decides what the card offers: a received car can be started or marked as gone, one
 * under way can be finished, and a ready one is paid for or handed back. Other statuses get no
 * buttons.
 */
function CarteLavage({ travail, suivante, ouvrir }: ProprietesCarte) {
  const donnees = useListes();
  const { nom: etablissement } = useReglagesCourants();
  // One busy flag serves the whole card, so while a write runs the start button shows it and the
  // button for a car that left is disabled too.
  const { occupe, ecrire } = useEcriture();
  const { _id, client, probleme, statut, total, technicienId, creeLe } = travail;
  // These two word the button of a ready car. With 2000 left and `regle` false it offers to
  // collect 2000; with nothing left, or `regle` true, it offers the handover. When `attendCaisse`
  // holds, the button gives way to a text with the amount to pay at the till.
  const { reste, regle } = comptesTravail(donnees, travail);
  // Starting comes through here only when a washer is already named; otherwise the card opens the
  // washer window, which writes name and status together.
  const avancer = (etape: "enCours" | "pret" | "abandonne") =>
    ecrire(async () => {
      await etapeTravail(travail, etape, auteurCourant());
      // Runs only once the step is written, so the reload brings back the new status. If the write
      // fails, the reload is skipped.
      await relireDonnees();
    });
  // Built on every render but shown only for a ready car, and only if a link came out of the phone
  // number, which is optional at entry. The message gives the full total, not what is left to pay.
  const prevenir = lienWhatsApp(
    client.telephone,
    texteVehiculePret({ plaque: client.nom, etablissement, total: formaterMontant(total) }),
  );
  return (
    <article className="carte flex flex-col gap-2 p-3">
      <header className="flex items-baseline justify-between gap-2">
        <h3 className="chiffres text-titre font-bold">{client.nom}</h3>
        <Montant valeur={total} className="text-petit" />
      </header>
      <p className="text-petit text-encre-2">
        {joindre(probleme, technicienId && nomUtilisateur(donnees, technicienId), formaterHeure(creeLe))}
      </p>
      {statut === "recu" && (
        <div className="flex flex-wrap gap-2">
          <Bouton
            variante={suivante ? "principal" : "secondaire"}
            icone={Play}
            className="grow"
            chargement={occupe}
            onClick={() => (technicienId ? avancer("enCours") : ouvrir({ genre: "laveur", travailId: _id }))}
          >
            {traduire("Commencer")}
          </Bouton>
          <Bouton
            variante="fantome"
            icone={CircleX}
            disabled={occupe}
            className="max-sm:[&>svg]:hidden"
            onClick={() => avancer("abandonne")}
          >
            {traduire("Parti sans laver")}
          </Bouton>
        </div>
      )}
      {statut === "enCours" && (
        <Bouton icone={Sparkles} chargement={occupe} onClick={() => avancer("pret")}>
          {traduire("Terminé")}
        </Bouton>
      )}
      {statut === "pret" && (
        <div className="flex items-center gap-2">
          {attendCaisse(donnees, travail) ? (
            <p className="flex-1 text-petit text-encre-3">
              {traduire("À régler à la caisse : {reste}", { reste: montantDansPhrase(reste) })}
            </p>
          ) : (
            <Bouton
              icone={Banknote}
              className="flex-1"
              chargement={occupe}
              onClick={() => ecrire(() => remettreObjet(travail, ouvrir))}
            >
              {reste > 0 && !regle
                ? traduire("Encaisser {montant}", { montant: formaterMontant(reste) })
                : traduire("Retrait par le client")}
            </Bouton>
          )}
          {prevenir && <BoutonWhatsApp href={prevenir} libelle={traduire("Prévenir le client")} />}
        </div>
      )}
    </article>
  );
}

/**
 * Lists what washers have earned since the start of the day, what they were already paid and what
 * remains. The pay button needs both the right to take money out and a rest above 0.
 */
function PartsDuJour({ ouvrir }: Ouvrir) {
  const donnees = useListes();
  // The setter changes the state and the device's stored value together: the list is recomputed at
  // once, and the payment window, which reads the stored value, uses the same percentage. An
  // emptied field or 0 is ignored, so the previous percentage stays in force.
  const [part, changerPart] = usePartLaveur();
  // Derived from the clock hook at render, not fixed when the tab opens, so a tab left open moves
  // to the new day once the hook yields a later time.
  const depuis = debutJourneeCourante(useMaintenant(60_000)).toISOString();
  // Must keep the same inputs as `resteDu` in the payment window, or the rest shown here and the
  // amount offered there would differ.
  const parts = partsLaveurs(travauxEtat(donnees), donnees.mouvementsCaisse, depuis, part);
  // Holds the right to take cash out, which gates the percentage field and the pay buttons. In the
  // rows below, the entry's own `verse`, the sum already paid, is renamed `donne` so that it does
  // not hide this one.
  const verse = niveauDroit(utilisateurCourant().role, "caisse.sortie");
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Car}
        titre={traduire("Parts des laveurs aujourd’hui")}
        actions={
          // Nobody sets their own share.
          verse && (
            <span className="flex items-center gap-2 text-petit text-encre-2">
              {traduire("Part du laveur")}
              <SaisieDecimale
                aria-label={traduire("Part du laveur")}
                valeur={part}
                onChange={changerPart}
                decimales={0}
                max={100}
                suffixe="%"
                className="w-20"
              />
            </span>
          )
        }
      />
      {parts.length > 0 ? (
        <ul className="divide-y divide-trait">
          {parts.map(({ laveurId, lavages, total, reste, verse: donne }) => (
            <li key={laveurId} className="flex min-h-14 flex-wrap items-center gap-3 px-4 py-2">
              <span className="min-w-0 flex-1">
                <span className="block font-medium">{nomUtilisateur(donnees, laveurId)}</span>
                <span className="chiffres block text-petit text-encre-3">
                  {joindre(
                    traduirePluriel(lavages, "{n} lavage", "{n} lavages"),
                    formaterMontant(total),
                    donne > 0 && traduire("{montant} versés", { montant: formaterMontant(donne) }),
                  )}
                </span>
              </span>
              <Montant valeur={reste} className="text-titre font-semibold" />
              {verse && reste > 0 && (
                <Bouton onClick={() => ouvrir({ genre: "partLaveur", laveurId })}>
                  {traduire("Verser")}
                </Bouton>
              )}
            </li>
          ))}
        </ul>
      ) : (
        <TexteVide>{traduire("Aucun lavage encaissé aujourd’hui")}</TexteVide>
      )}
    </CadreCarte>
  );
}
