/*
 * Presents a client's record in two independent pieces: a row of badges for what is special about
 * them, and a sheet of contact details with the note. Both work from the client passed in and keep
 * no state.
 */
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { formaterAnniversaire, libelleAnniversaire } from "@/domain/customers/anniversaires";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { FicheCoordonnees } from "@/ui/blocks/Coordonnees";
import { Pastille } from "@/ui/blocks/Pastille";

interface ProprietesPastilles {
  client: ClientDeCompte;
  aujourdhui: Jour;
}

/**
 * The day comes from the caller, and the birthday badge depends on it.
 */
export function PastillesClient({ client, aujourdhui }: ProprietesPastilles) {
  const { assureur, tarif, actif, sansMessages } = client;
  const anniversaire = libelleAnniversaire(client.anniversaire, aujourdhui);
  // This test mirrors the badges below and must change with them. A badge added there but not here
  // would stay hidden on a client who has nothing else to show, and without the test such a client
  // would leave an empty row.
  if (!anniversaire && !assureur && !tarif && actif && !sansMessages) return null;
  // A price level other than "gros" is labelled as semi-wholesale, so a third level would need its
  // own case. The archived badge is the one that appears on a false value.
  return (
    <div className="flex flex-wrap gap-2">
      {anniversaire && <Pastille ton="succes">{anniversaire}</Pastille>}
      {assureur && <Pastille ton="info">{traduire("Assureur · {taux} %", { taux: assureur.taux })}</Pastille>}
      {tarif && (
        <Pastille ton="laiton">
          {tarif === "gros" ? traduire("Prix de gros") : traduire("Prix de demi-gros")}
        </Pastille>
      )}
      {!actif && <Pastille>{traduire("Archivé")}</Pastille>}
      {sansMessages && <Pastille ton="alerte">{traduire("Refuse les messages")}</Pastille>}
    </div>
  );
}

export function CoordonneesClient({ client }: { client: ClientDeCompte }) {
  const { telephone, email, contact, niu, adresse, anniversaire, carte, note } = client;
  // Details without a value are still listed, and the sheet receives them as they are. The label
  // of the tax identifier comes from a function because it is not a fixed text, and the birthday
  // is formatted only when there is one.
  const coordonnees = [
    { libelle: traduire("Téléphone"), valeur: formaterTelephone(telephone) },
    { libelle: traduire("E-mail"), valeur: email },
    { libelle: traduire("Personne à contacter"), valeur: contact },
    { libelle: libelleIdentifiantFiscal(), valeur: niu },
    { libelle: traduire("Adresse"), valeur: adresse },
    { libelle: traduire("Anniversaire"), valeur: anniversaire && formaterAnniversaire(anniversaire) },
    { libelle: traduire("Carte"), valeur: carte },
  ];
  return (
    <FicheCoordonnees
      coordonnees={coordonnees}
      vide={traduire(
        "Aucune coordonnée : téléphone, e-mail, adresse… s’ajoutent avec « Modifier la fiche ».",
      )}
      note={note}
    />
  );
}
