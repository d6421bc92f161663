/*
 * Shows the loyalty programme on a card: a summary of its rules, the controls to start, edit or
 * suspend it, and figures on those taking part. Settings and lists are read live, and
 * chiffresFidelite turns them into the counts that decide which controls and figures appear. The
 * switch writes through useLanceurModification, whereas launching for the first time or editing
 * goes through the input window. What a person may do depends on regleEtablissement, from their
 * role and whether the device is linked to a server.
 */
import { Gift } from "lucide-react";
import { useState } from "react";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { estRelieServeur } from "@/core/device/poste";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, montantDansPhrase, pourcentUneDecimale } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  chiffresFidelite,
  comptesFidelite,
  tauxRetourFidelite,
  texteRegleFidelite,
} from "@/domain/offers/fidelite";
import { regleEtablissement } from "@/domain/staff/equipe";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { enregistrerFideliteGestion } from "@/writers/settings/gestionReglages";
import { FenetreSaisieFidelite } from "./FenetreSaisieFidelite";

/** The loyalty programme: its rules in a line, its switch, and who takes part. */
export function CarteFidelite() {
  const { fidelite } = useReglagesCourants();
  const { actif } = fidelite;
  const role = useRole();
  const chiffres = chiffresFidelite(comptesFidelite(useListes()), fidelite);
  // True while the input window is open. The window is mounted only then, so it starts again from
  // the current rules each time.
  const [reglage, setReglage] = useState(false);
  const { lancer, occupe } = useLanceurModification();
  // Worked out from the rules at this render, and reused both in the subtitle and in the message
  // shown on relaunch.
  const regle = texteRegleFidelite(fidelite, montantDansPhrase);

  // The order of the spreads matters: the rules handed over by the writer override those on
  // screen, and actif comes last so that the choice wins over both. Turning the switch off changes
  // only actif and leaves the other rules in place, ready for a relaunch.
  const basculer = (choix: boolean) =>
    void lancer(
      () =>
        enregistrerFideliteGestion((regles) => ({ ...fidelite, ...regles, actif: choix }), auteurCourant()),
      choix
        ? { titre: traduire("Programme de fidélité relancé"), detail: regle }
        : {
            titre: traduire("Programme de fidélité suspendu"),
            detail: traduire("Les clients gardent leurs points."),
          },
    );

  // The edit button needs an active programme. The switch stays while the programme runs or still
  // has members, so one suspended with 12 members can be relaunched at once. With no members and
  // nothing active, a launch button opens the window instead, letting the rules be set first.
  const commandes = (
    <>
      {actif && <Bouton onClick={() => setReglage(true)}>{traduire("Modifier")}</Bouton>}
      {actif || chiffres.clients > 0 ? (
        <Interrupteur
          libelle={traduire("Programme de fidélité actif")}
          actif={actif}
          onChange={basculer}
          disabled={occupe}
        />
      ) : (
        <Bouton icone={Gift} onClick={() => setReglage(true)}>
          {traduire("Lancer le programme")}
        </Bouton>
      )}
    </>
  );
  // Someone without the right to change it sees the controls replaced by a hint that the owner can
  // launch it, and by nothing once it is active. The figures stay visible during a suspension as
  // long as there are members.
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Gift}
        ton={actif ? "laiton" : undefined}
        titre={traduire("Programme de fidélité")}
        sousTitre={
          actif
            ? joindre(
                regle,
                traduire("{taux} rendus au client", {
                  taux: pourcentUneDecimale(tauxRetourFidelite(fidelite)),
                }),
              )
            : traduire(
                "Vos clients gagnent des points à chaque achat et les échangent contre une réduction. Ils reviennent chez vous plutôt qu’ailleurs.",
              )
        }
        actions={
          regleEtablissement(role, estRelieServeur())
            ? commandes
            : !actif && (
                <span className="text-petit text-encre-3">{traduire("Le propriétaire peut le lancer.")}</span>
              )
        }
        className="last:border-b-0"
      />
      {chiffres.clients > 0 && <Participants {...chiffres} />}
      {reglage && <FenetreSaisieFidelite regles={fidelite} onFermer={() => setReglage(false)} />}
    </CadreCarte>
  );
}

/**
 * Takes the result of chiffresFidelite as it is, so a field renamed there must be renamed here.
 * The label is placed first in the markup and the reversed column puts the number above it.
 */
const Participants = ({ clients, points, servis }: ReturnType<typeof chiffresFidelite>) => (
  <dl className="grid grid-cols-3 divide-x divide-trait">
    {[
      { nombre: clients, libelle: traduirePluriel(clients, "client fidèle", "clients fidèles") },
      { nombre: points, libelle: traduire("points en cours") },
      {
        nombre: servis,
        libelle: traduirePluriel(servis, "peut avoir sa réduction", "peuvent avoir leur réduction"),
      },
    ].map(({ nombre, libelle }) => (
      <div key={libelle} className="flex min-w-0 flex-col-reverse justify-end px-4 py-3">
        <dt className="text-xs leading-4.5 text-encre-3">{libelle}</dt>
        <dd className="chiffres text-lg font-semibold">{formaterEntier(nombre)}</dd>
      </div>
    ))}
  </dl>
);
