/*
 * Works out what the till still holds or has sent back for one bill, and draws a card for each.
 * The hook narrows the orders by bill group, role and refusals already ignored, and CartesEnvois
 * takes its two lists as they are, then picks the card by role and by nature. The cards declared
 * here share one frame, Carte, whose colours follow a tone. The card of dishes already paid for
 * stands apart: it gets its lines from its caller, not from the hook.
 */
import { BellRing, Check, CircleX, CloudOff, Hourglass, Undo2 } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { doitValiderParCaisse, valideEnvoisCaisse } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import type { EnvoiCaisse, Ligne } from "@/core/data/documents/ventes";
import { useMaintenant } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { texteDecimal, traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { joindre } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { groupeCommandes } from "@/domain/orders/commandes";
import { envoisEnAttenteCaisse, type IssueEnvoi, refusFeuille } from "@/domain/service/envoisCaisse";
import { attendReseau } from "@/replication/attenteReseau";
import { etatReplication } from "@/replication/etatReplication";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes, type Icone } from "@/ui/theme/classes";
import { refusIgnores } from "../refusMemorises";
import { AdditionDemandee, CarteEnvoiCaisse } from "../sends/CarteEnvoiCaisse";
import { texteArticles } from "../stations/CarteBon";
import { marquerServies } from "./actionsAddition";
import { reprendreEnvoiRefuse } from "./actionsEnvois";
import type { AdditionAffichee } from "./etatCommande";

/** What a bill has at the till: orders that wait there, and those it sent back. */
export function useEnvoisAddition(donnees: Collections, { feuille, commande }: AdditionAffichee) {
  const maintenant = useMaintenant(60_000);
  // Read through the store and not once, so that a refusal leaves the list as soon as its id is
  // added.
  const ignores = useStore(refusIgnores.magasin, ({ ids }) => ids);
  // Without a bill the group is empty and no waiting order can pass the filter below. Refusals do
  // not depend on it: they are looked up by table too, and can show before any bill exists.
  const groupe = commande ? groupeCommandes(donnees, commande._id) : [];
  // Whoever may validate sees the waiting orders of every nature. The others see only those of
  // nature "commande", so a request for the bill does not reach their screen.
  const valide = valideEnvoisCaisse(utilisateurCourant().role);
  return {
    attendus: envoisEnAttenteCaisse(donnees).filter(
      (envoi) => groupe.includes(envoi.commandeId) && (valide || envoi.nature === "commande"),
    ),
    refuses: refusFeuille(donnees, feuille.tableId, commande?._id, maintenant).filter(
      ({ envoi }) => !ignores.includes(envoi._id),
    ),
  };
}

export function CartesEnvois({ attendus, refuses }: ReturnType<typeof useEnvoisAddition>) {
  const valide = valideEnvoisCaisse(utilisateurCourant().role);
  return (
    <>
      {attendus.map((envoi) => {
        // The role is tested before the nature. Without the right to validate, the hook has let
        // through only orders of nature "commande", so CarteAttendue has no case for a requested
        // bill.
        if (!valide) return <CarteAttendue key={envoi._id} envoi={envoi} />;
        if (envoi.nature === "addition") return <AdditionDemandee key={envoi._id} envoi={envoi} />;
        return <CarteEnvoiCaisse key={envoi._id} envoi={envoi} compacte />;
      })}
      {refuses.map((refus) => (
        <CarteRefusee key={refus.envoi._id} {...refus} />
      ))}
    </>
  );
}

interface ProprietesCarte {
  icone: Icone;
  titre: string;
  /**
   * The stored time, not a text for display: Carte puts it as it is in the dateTime attribute and
   * formats it for the reader.
   */
  heure: string;
  /**
   * Limited to the keys of TONS, so a new tone needs only a new entry there. Left out, it is
   * "laiton".
   */
  ton?: keyof typeof TONS;
  children: ReactNode;
}

/**
 * The class names are written whole because Tailwind finds them by scanning the source: a name put
 * together from a tone at run time would get no style.
 */
const TONS = {
  laiton: { cadre: "border-laiton/40 bg-laiton/5", icone: "text-laiton" },
  danger: { cadre: "border-danger/40 bg-danger/5", icone: "text-danger" },
  succes: { cadre: "border-succes/40 bg-succes/7", icone: "text-succes" },
} as const;

const Carte = ({ icone: Symbole, titre, heure, ton = "laiton", children }: ProprietesCarte) => (
  <section aria-label={titre} className={classes("rounded-xl border p-3.5", TONS[ton].cadre)}>
    <header className="flex items-start gap-2.5 text-petit leading-5">
      <Symbole className={classes("mt-0.5 size-4", TONS[ton].icone)} />
      <h3 className="min-w-0 flex-1 font-semibold">{titre}</h3>
      <time dateTime={heure} className="chiffres text-encre-3">
        {formaterHeure(heure)}
      </time>
    </header>
    {children}
  </section>
);

/**
 * An order still waiting, as seen by someone who cannot validate it. The button that takes it back
 * appears only for the user who sent it, and its loading state comes from the same useEcriture
 * call that runs the write.
 */
function CarteAttendue({ envoi }: { envoi: EnvoiCaisse }) {
  const { articles = [], creeLe, parId } = envoi;
  const { occupe, ecrire } = useEcriture();
  // Subscribes the card to the replication state, so that the icon and title can pass from waiting
  // for the network to waiting for the till without any change to the order itself.
  const enAttente = attendReseau(envoi, useStore(etatReplication));
  return (
    <Carte
      icone={enAttente ? CloudOff : Hourglass}
      titre={
        enAttente ? traduire("En attente du réseau") : traduire("À la caisse · en attente de validation")
      }
      heure={creeLe}
    >
      <ul className="mt-2 flex flex-col gap-1 text-petit leading-4.5">
        {articles.map((article, rang) => (
          <li key={rang} className="flex gap-2">
            <span className="chiffres shrink-0 font-semibold">{texteDecimal(article.qte)} ×</span>
            <span className="min-w-0 flex-1 wrap-anywhere">
              {joindre(article.nom, texteOptions(article.options))}
            </span>
            <Montant valeur={montantLigne(article)} className="shrink-0" />
          </li>
        ))}
      </ul>
      {parId === utilisateurCourant()._id && (
        <Bouton
          icone={Undo2}
          chargement={occupe}
          onClick={() => ecrire(() => reprendreEnvoiRefuse(envoi, true))}
          className="mt-3 w-full"
        >
          {traduire("Retirer et modifier")}
        </Bouton>
      )}
    </Carte>
  );
}

/** Dishes of guests who paid before they were ready: no bill holds them any more. */
export function CartePretsRegles({ lignes }: { lignes: readonly Ligne[] }) {
  const { occupe, ecrire } = useEcriture();
  // The first line stands for the whole group: its time is the one in the heading. The test for an
  // empty list comes after the hooks, since React needs them called in the same order at each
  // render.
  const [premiere] = lignes;
  if (!premiere) return null;
  return (
    <Carte
      ton="succes"
      icone={BellRing}
      titre={joindre(traduire("Prêt à servir"), traduire("Réglé"))}
      heure={premiere.creeLe}
    >
      <p className="mt-1 text-petit leading-4.5 text-encre-2">{texteArticles(lignes)}</p>
      <Bouton
        variante="succes"
        icone={Check}
        chargement={occupe}
        onClick={() => ecrire(() => marquerServies(lignes))}
        className="mt-3 w-full"
      >
        {traduire("Marquer servi")}
      </Bouton>
    </Carte>
  );
}

/**
 * Ignoring only records the id in refusIgnores, which useEnvoisAddition reads, and the card goes
 * away with it; the order itself is not written to. Taking the order back needs two things at
 * once: a role whose orders go through the till, and being the one who sent this order.
 */
function CarteRefusee({ envoi, fin }: IssueEnvoi) {
  const { articles = [], parId } = envoi;
  const { _id, role } = utilisateurCourant();
  return (
    <Carte ton="danger" icone={CircleX} titre={traduire("Refusée par la caisse")} heure={fin.creeLe}>
      {fin.motif && <p className="mt-1.5 text-petit font-medium text-danger">{traduireStocke(fin.motif)}</p>}
      <p className="mt-1 text-petit leading-4.5 text-encre-2">
        {articles.map(({ qte, nom }) => `${texteDecimal(qte)} × ${nom}`).join(", ")}
      </p>
      <div className="mt-3 flex gap-2 *:grow">
        <Bouton onClick={() => refusIgnores.ajouter(envoi._id)}>{traduire("Ignorer")}</Bouton>
        {doitValiderParCaisse(role) && parId === _id && (
          <Bouton variante="principal" icone={Undo2} onClick={() => reprendreEnvoiRefuse(envoi)}>
            {traduire("Reprendre la commande")}
          </Bouton>
        )}
      </div>
    </Carte>
  );
}
