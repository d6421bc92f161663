/*
 * Publishes the menu on the web, opens or closes ordering from the table, and prints the QR codes.
 * This needs an establishment linked to the server; otherwise a notice takes the place of the
 * controls. Each change goes to the server, and its answer is laid over the settings until
 * replicated ones arrive, so the switches show the new state without waiting. The link and its QR
 * code appear once the menu is published and has a code.
 */
import { Copy, ExternalLink, Link2, Printer, RefreshCw } from "lucide-react";
import { type ReactNode, useMemo, useState } from "react";
import type { MenuPublic } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { qrEnSvg } from "@/devices/tickets/ticketEnHtml";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { TAILLES_BOUTON, VARIANTES_BOUTON } from "@/ui/theme/classes";
import {
  codesTablesGestion,
  commandeTableGestion,
  menuPublicGestion,
} from "@/writers/settings/gestionReglages";
import { imprimerQrTables, lienCarte } from "./lienCarte";

/** The menu on the web, which the server publishes. */
export const CarteEnLigne = () => (
  <CadreCarte>
    <EnteteCarte
      titre={traduire("Carte en ligne")}
      sousTitre={traduire(
        "Les clients scannent un QR code et voient la carte, les prix et les promotions à jour",
      )}
    />
    <div className="flex flex-col gap-5 p-4">
      {estRelieServeur() ? (
        <Publication />
      ) : (
        <Encart>
          {traduire("Disponible quand l’établissement est relié au serveur Mavek (pas en démonstration).")}
        </Encart>
      )}
    </div>
  </CadreCarte>
);

/** The menu as the server's last answer has it, until replication brings the settings that it wrote. */
function useMenuPublic() {
  const { menuPublic } = useReglagesCourants();
  // Compared as text, so that a settings object rebuilt with the same content doesn't discard the
  // answer. With no menu in the settings this is undefined, hence the type of `sur`.
  const stocke = JSON.stringify(menuPublic);
  // The last answer, with the settings it was received over. `sur` may itself be undefined, so the
  // presence of `reponse` is tested apart.
  const [reponse, setReponse] = useState<{ sur: string | undefined; menu: MenuPublic }>();
  // If the settings say `actif: false` and the server answers `actif: true`, the menu shows true
  // while the settings stay as they were. Once replication changes them, their text no longer
  // equals `sur` and the settings alone count again, with no effect needed to clear the answer.
  const menu = reponse && reponse.sur === stocke ? { ...menuPublic, ...reponse.menu } : menuPublic;
  // Laid over the menu as shown and not over the settings: a second answer that comes before
  // replication keeps what the first one brought.
  const recevoir = (recu: MenuPublic) => setReponse({ sur: stocke, menu: { ...menu, ...recu } });
  return { menu, recevoir };
}

function Publication() {
  const { nom } = useReglagesCourants();
  const { menu, recevoir } = useMenuPublic();
  const { lancer, occupe } = useLanceurModification();
  // An establishment without a menu in its settings counts as unpublished, with no code and no
  // ordering.
  const { actif = false, code = "", commandes = false } = menu ?? {};

  // The switch follows `menu`, so it moves only once the answer is in. When `lancer` gives nothing
  // back, the menu stays as it was and so does the switch.
  const publier = async (publie: boolean) => {
    const titre = publie ? traduire("Carte publiée") : traduire("Carte retirée");
    const fait = await lancer(() => menuPublicGestion({ actif: publie }), { titre });
    if (fait) recevoir(fait.reponse);
  };
  // Works as `publier` does, for orders from the table; both share `occupe`, so neither switch can
  // be used while a change is under way.
  const ouvrirCommandes = async (ouvertes: boolean) => {
    const titre = ouvertes ? traduire("Commande à table ouverte") : traduire("Commande à table fermée");
    const fait = await lancer(() => commandeTableGestion({ actif: ouvertes }), { titre });
    if (fait) recevoir(fait.reponse);
  };
  // Serves both print buttons. What is printed depends on whether ordering is open, not on the
  // button pressed.
  const imprimer = async () => {
    // With ordering closed, `fait` is false and the server isn't asked. With ordering open, the
    // codes of the tables must come from it, and a failure ends here: printing the names instead
    // would give codes that don't allow ordering.
    const fait = commandes && (await lancer(codesTablesGestion));
    if (commandes && !fait) return;
    // A table without the `actif` field counts as in use; only an explicit false leaves it out.
    const visibles = donneesLocales.getState().tables.filter((table) => table.actif !== false);
    // With ordering open, the server's list is used as it comes, with a code for each table.
    // Otherwise the tables come from the local data and the name takes the place of the code, so a
    // table named "T4" gives `jeton` "T4".
    const tables = fait
      ? fait.reponse.tables
      : visibles.map((table) => ({ nom: table.nom, jeton: table.nom }));
    imprimerQrTables({ etablissement: nom, code, commandes, tables });
  };

  // The actions of both `Renouveler` buttons call the server directly and not through `lancer`, so
  // a failure goes up to the confirmation window. Renewing the link sends `actif: true` along with
  // the request, so the menu is asked to stay published under its new code. The answer goes
  // through `recevoir`, and the link and QR code on the screen change with it.
  return (
    <>
      <InterrupteurAide
        titre={traduire("Publier la carte")}
        aide={
          commandes
            ? traduire("Les clients voient la carte et peuvent commander depuis leur table.")
            : traduire("Lecture seule : les clients commandent auprès du personnel.")
        }
        actif={actif}
        disabled={occupe}
        onChange={publier}
      />
      {actif && code && (
        <>
          <LienMenu code={code}>
            <Bouton icone={Printer} chargement={occupe} onClick={imprimer}>
              {traduire("Imprimer les QR codes des tables")}
            </Bouton>
            <Renouveler
              bouton={traduire("Nouveau lien")}
              titre={traduire("Créer un nouveau lien ?")}
              consequence={traduire("L’ancien lien et les QR codes déjà imprimés ne fonctionneront plus.")}
              usage={traduire(
                "Utile si le lien a circulé hors de l’établissement. Pensez à réimprimer les QR codes.",
              )}
              confirmer={traduire("Créer un nouveau lien")}
              succes={traduire("Nouveau lien créé")}
              agir={async () => recevoir(await menuPublicGestion({ regenerer: true, actif: true }))}
            />
          </LienMenu>
          <InterrupteurAide
            titre={traduire("Commande à table par QR code")}
            aide={traduire(
              "Le client commande depuis son téléphone, appelle le serveur ou demande l’addition. Un serveur accepte chaque commande avant qu’elle parte au bar ou en cuisine.",
            )}
            actif={commandes}
            disabled={occupe}
            onChange={ouvrirCommandes}
          />
          {commandes && (
            <>
              <Encart>
                {traduire(
                  "Imprimez les QR codes des tables : chacun est propre à sa table et ne se devine pas. Les anciens QR codes (carte seule) ne permettent pas de commander. Fermez la commande à tout moment, par exemple au coup de feu.",
                )}
              </Encart>
              <div className="flex flex-wrap gap-2">
                <Bouton icone={Printer} chargement={occupe} onClick={imprimer}>
                  {traduire("Imprimer les QR codes de commande")}
                </Bouton>
                <Renouveler
                  bouton={traduire("Changer les codes des tables")}
                  titre={traduire("Changer les codes des tables ?")}
                  consequence={traduire(
                    "Les QR codes de commande déjà imprimés ne permettront plus de commander.",
                  )}
                  usage={traduire(
                    "Utile si un QR code a été photographié ou emporté. Réimprimez ensuite les QR codes des tables.",
                  )}
                  confirmer={traduire("Changer les codes")}
                  succes={traduire("Nouveaux codes des tables")}
                  agir={async () => recevoir(await commandeTableGestion({ regenerer: true }))}
                />
              </div>
            </>
          )}
        </>
      )}
    </>
  );
}

/**
 * Shows the public link as a QR code, as text and as buttons, all from the same `lien`. The
 * children stand in the row of buttons, which lets `Publication` add printing and renewal.
 */
function LienMenu({ code, children }: { code: string; children: ReactNode }) {
  const lien = lienCarte(code);
  // The SVG is put in the address of the image itself. It must be encoded, since a "#" in it, as
  // in a colour, would end the data there. The memo redraws it only when the link changes.
  const image = useMemo(() => `data:image/svg+xml,${encodeURIComponent(qrEnSvg(lien))}`, [lien]);
  // The notice comes after the write, so it is shown only if the copy succeeded. A browser that
  // refuses access, or has no clipboard on an insecure page, ends in the catch.
  const copier = async () => {
    try {
      await navigator.clipboard.writeText(lien);
      notifier(traduire("Lien copié"));
    } catch {
      // The link stands on the screen: it can be copied by hand.
    }
  };
  return (
    <div className="flex flex-col items-center gap-4 sm:flex-row sm:items-start">
      <img
        src={image}
        alt={traduire("QR code de la carte")}
        className="size-40 shrink-0 rounded-lg bg-white"
      />
      <div className="flex min-w-0 flex-1 flex-col gap-3">
        <a
          href={lien}
          target="_blank"
          rel="noreferrer"
          className="flex min-h-10 items-center gap-2 text-petit text-laiton wrap-anywhere underline-offset-2 hover:underline"
        >
          <Link2 className="size-4 shrink-0" />
          {lien}
        </a>
        <div className="flex flex-wrap gap-2">
          <Bouton icone={Copy} onClick={copier}>
            {traduire("Copier le lien")}
          </Bouton>
          <a
            href={lien}
            target="_blank"
            rel="noreferrer"
            className={`bouton ${VARIANTES_BOUTON.secondaire} ${TAILLES_BOUTON.md}`}
          >
            <ExternalLink className="size-4" />
            {traduire("Ouvrir")}
          </a>
          {children}
        </div>
        <p className="text-xs leading-4.5 text-encre-3">
          {traduire("Chaque table a son QR code : le client voit le numéro de sa table.")}
        </p>
      </div>
    </div>
  );
}

/**
 * The texts of one renewal and the call that does it. `bouton` stands on the card and the others
 * in the window, except `succes`, which is the notice afterwards.
 */
interface ProprietesRenouveler {
  bouton: string;
  titre: string;
  /**
   * What stops working, shown as the description of the window; `usage` goes below it as advice.
   */
  consequence: string;
  usage: string;
  confirmer: string;
  succes: string;
  /**
   * Must reject when the renewal fails, as success is announced as soon as it resolves.
   */
  agir: () => Promise<void>;
}

/** What is printed and passed around stops working: asked first. */
function Renouveler({ bouton, titre, consequence, usage, confirmer, succes, agir }: ProprietesRenouveler) {
  const [ouvert, setOuvert] = useState(false);
  const fermer = () => setOuvert(false);
  // The order matters: the notice and the closing wait for `agir`. If it rejects, neither happens,
  // the window stays open, and the error goes on to `FenetreConfirmation`, which made the call.
  const renouveler = async () => {
    await agir();
    notifier(succes);
    fermer();
  };
  // The button only opens the window; `agir` runs from its confirmation and from nowhere else.
  return (
    <>
      <Bouton icone={RefreshCw} onClick={() => setOuvert(true)}>
        {bouton}
      </Bouton>
      {ouvert && (
        <FenetreConfirmation
          danger
          icone={RefreshCw}
          titre={titre}
          description={consequence}
          confirmer={confirmer}
          agir={renouveler}
          onFermer={fermer}
        >
          <p className="text-petit text-encre-2">{usage}</p>
        </FenetreConfirmation>
      )}
    </>
  );
}
