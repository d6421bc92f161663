import { Mail, Phone } from "lucide-react";
import type { ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp, telephoneInternational } from "@/core/settings/telephones";
import { formaterAnniversaire, libelleAnniversaire } from "@/domain/customers/anniversaires";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Icone } from "@/ui/theme/classes";

interface ProprietesLien {
  href: string;
  icone: Icone;
  children: ReactNode;
}

const LienContact = ({ href, icone: Symbole, children }: ProprietesLien) => (
  <a href={href} className="bouton bouton-secondaire h-10 px-3 text-petit">
    <Symbole className="size-4" />
    {children}
  </a>
);

/** Ways to reach a client; a number that WhatsApp can't reach has no chat. */
export function ContacterClient({ client: { telephone, email } }: { client: ClientDeCompte }) {
  const discussion = lienWhatsApp(telephone);
  return (
    <>
      {telephone && (
        <LienContact icone={Phone} href={`tel:+${telephoneInternational(telephone)}`}>
          {traduire("Appeler")}
        </LienContact>
      )}
      {discussion && (
        <BoutonWhatsApp href={discussion} className="h-10">
          WhatsApp
        </BoutonWhatsApp>
      )}
      {email && (
        <LienContact icone={Mail} href={`mailto:${encodeURIComponent(email)}`}>
          {traduire("E-mail")}
        </LienContact>
      )}
    </>
  );
}

interface ProprietesPastilles {
  client: ClientDeCompte;
  aujourdhui: string;
}

export function PastillesClient({ client, aujourdhui }: ProprietesPastilles) {
  const { assureur, tarif, actif, sansMessages } = client;
  const anniversaire = libelleAnniversaire(client.anniversaire, aujourdhui);
  if (!anniversaire && !assureur && !tarif && actif && !sansMessages) return null;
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
  const coordonnees = [
    { libelle: traduire("Téléphone"), valeur: formaterTelephone(telephone) },
    { libelle: traduire("E-mail"), valeur: email },
    { libelle: traduire("Personne à contacter"), valeur: contact },
    { libelle: libelleIdentifiantFiscal(), valeur: niu },
    { libelle: traduire("Adresse"), valeur: adresse },
    { libelle: traduire("Anniversaire"), valeur: anniversaire && formaterAnniversaire(anniversaire) },
    { libelle: traduire("Carte"), valeur: carte },
  ].filter(({ valeur }) => valeur);
  return (
    <div>
      {coordonnees.length > 0 ? (
        <dl className="grid grid-cols-2 gap-x-6 gap-y-3 sm:grid-cols-3">
          {coordonnees.map(({ libelle, valeur }) => (
            <div key={libelle} className="min-w-0">
              <dt className="text-xs text-encre-3">{libelle}</dt>
              <dd className="text-petit wrap-anywhere">{valeur}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <p className="text-petit text-encre-3">
          {traduire("Aucune coordonnée : téléphone, e-mail, adresse… s’ajoutent avec « Modifier la fiche ».")}
        </p>
      )}
      {note && <p className="mt-3 rounded-lg bg-surface-2 px-3 py-2 text-petit wrap-anywhere">{note}</p>}
    </div>
  );
}
