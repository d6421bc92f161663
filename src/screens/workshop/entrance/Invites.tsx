/*
 * Shows the guest lists of the day and lets their guests in. The search narrows the guests, a
 * progressive list limits how many are drawn, and those are grouped under their list names. Each
 * row keeps its own choice of how many people enter, writes the arrival and reloads the data,
 * which brings the new figures back through the `invites` prop. The totals in the header cover all
 * guests, whatever the search.
 */
import { CircleCheck, ClipboardList, UserPlus } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { grouper, sommeChamp } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { cleNom, sansAccents } from "@/core/settings/textes";
import type { InviteDuJour } from "@/domain/workshop/entrees";
import { useHorsReseau } from "@/replication/attenteReseau";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Pastille } from "@/ui/blocks/Pastille";
import { Compteur } from "@/ui/forms/Compteur";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useEcriture } from "@/ui/forms/useEcriture";
import { arriveeInvite } from "@/writers/workshop/invites";
import { FenetreAjouterInvites } from "./FenetreAjouterInvites";

/** Tonight's guest lists. */
export function Invites({ invites }: { invites: readonly InviteDuJour[] }) {
  const [recherche, setRecherche] = useState("");
  const [ajout, setAjout] = useState(false);
  const seul = useHorsReseau();
  // The search and the names go through the same conversion, so a name typed without its accents
  // is still found.
  const cherche = sansAccents(recherche);
  const trouves = invites.filter(({ nom }) => sansAccents(nom).includes(cherche));
  // `debut` is the part drawn now, and `suite` is rendered after the groups to carry the list on.
  // The message for an unknown name looks at `trouves` instead, which is the complete result.
  const { debut, suite } = useListeProgressive(trouves);
  // Grouped by a key made from the name, so that spellings giving the same key share one heading,
  // which shows the spelling of the first guest. Only the drawn part is grouped, so a section can
  // grow as more guests are drawn.
  const listes = grouper(debut, ({ liste }) => cleNom(liste));
  // Used in one of two places: in the header once there are guests, otherwise in the middle of the
  // empty panel.
  const ajouter = (
    <Bouton icone={UserPlus} onClick={() => setAjout(true)}>
      {traduire("Ajouter des invités")}
    </Bouton>
  );
  return (
    <CadreCarte>
      <EnteteCarte
        icone={ClipboardList}
        titre={traduire("Invités")}
        sousTitre={
          invites.length > 0 &&
          traduire("{n} invités arrivés sur {total}", {
            n: sommeChamp(invites, "arrives"),
            total: sommeChamp(invites, "nombre"),
          })
        }
        actions={invites.length > 0 && ajouter}
      />
      {seul && (
        <Encart ton="alerte" className="m-3">
          {traduire("Hors ligne : les arrivées des autres portes n’apparaissent pas.")}
        </Encart>
      )}
      {invites.length === 0 ? (
        <EtatVide
          icone={ClipboardList}
          titre={traduire("Aucun invité ce soir")}
          description={traduire("Collez la liste reçue : un nom par ligne, « Awa +2 » pour trois personnes.")}
          action={ajouter}
        />
      ) : (
        <div className="p-3 sm:p-4">
          <ChampRecherche
            valeur={recherche}
            onChange={setRecherche}
            placeholder={traduire("Rechercher un invité")}
          />
          {[...listes].map(([cle, siens]) => (
            <section key={cle} className="mt-4">
              <h3 className="mb-1 text-petit font-medium text-encre-3">{siens[0]?.liste}</h3>
              <ul className="divide-y divide-trait">
                {siens.map((invite) => (
                  <LigneInvite key={invite._id} invite={invite} />
                ))}
              </ul>
            </section>
          ))}
          <ul>{suite}</ul>
          {trouves.length === 0 && (
            <p className="mt-4 text-petit text-encre-3">{traduire("Personne de ce nom sur les listes.")}</p>
          )}
        </div>
      )}
      {ajout && <FenetreAjouterInvites invites={invites} onFermer={() => setAjout(false)} />}
    </CadreCarte>
  );
}

/**
 * One guest with the people who come along. The row offers an arrival as long as someone is
 * missing, and a check mark afterwards.
 */
function LigneInvite({ invite }: { invite: InviteDuJour }) {
  const { _id, nom, nombre, arrives, arriveLe, enTrop } = invite;
  // People still to come: a party of 4 with 1 arrived leaves 3. Above 1 the counter appears; at 0
  // or below, the button gives way to the check mark.
  const manquent = nombre - arrives;
  // Undefined until the counter is touched, which stands for everyone still missing.
  const [choisis, setChoisis] = useState<number>();
  // Capped because arrivals may change while the row is open. If 3 of 4 were chosen here and 2
  // have come in since, `manquent` is 2 and the row lets in 2, not 3.
  const entrent = Math.min(choisis ?? manquent, manquent);
  const { occupe, ecrire } = useEcriture();
  const faireEntrer = () =>
    ecrire(async () => {
      // Sends the arrivals as this row showed them along with the number entering, so the writer
      // knows which state the press was based on.
      await arriveeInvite(_id, entrent, arrives, auteurCourant());
      // Forgets the choice once it is written, so the row proposes all the others next: after 1 of
      // 4, it offers 3. If the write fails, the choice stays.
      setChoisis(undefined);
      // The row changes through the reloaded data; it keeps no count of arrivals of its own.
      await relireDonnees();
    });
  return (
    <li className="flex min-h-14 flex-wrap items-center gap-x-3 gap-y-2 py-2">
      <span className="min-w-0 flex-1">
        <span className="block font-medium wrap-anywhere">{nom}</span>
        <span className="chiffres block text-xs text-encre-3">
          {nombre > 1 && traduire("{n} sur {total}", { n: arrives, total: nombre })}
          {nombre > 1 && arriveLe && " · "}
          {arriveLe && formaterHeure(arriveLe)}
        </span>
      </span>
      {enTrop && <Pastille ton="danger">{traduire("Présenté à deux portes")}</Pastille>}
      {manquent > 1 && (
        <Compteur
          valeur={entrent}
          min={1}
          max={manquent}
          onChange={setChoisis}
          moins={traduire("Une personne de moins avec {nom}", { nom })}
          plus={traduire("Une personne de plus avec {nom}", { nom })}
        />
      )}
      {manquent > 0 ? (
        <Bouton
          // A double tap lets in those that were counted, not the others too.
          key={arrives}
          chargement={occupe}
          onClick={faireEntrer}
          aria-label={traduire("Arrivé : {nom}", { nom })}
        >
          {traduire("Arrivé")}
        </Bouton>
      ) : (
        <CircleCheck aria-label={traduire("Arrivé")} className="size-6 text-succes" />
      )}
    </li>
  );
}
