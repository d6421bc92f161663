import { Building2 } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { libelleAnniversaire } from "@/domain/customers/anniversaires";
import type { ClientDeCompte, CompteClient } from "@/domain/customers/comptesClients";
import { depassement } from "@/domain/customers/situationsClients";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Montant } from "@/ui/blocks/Montant";
import { BadgePoints, Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";

export const VignetteClient = ({ client: { nom, genre } }: { client: ClientDeCompte }) =>
  genre === "entreprise" ? <TuileIcone icone={Building2} className="size-10" /> : <AvatarTeinte nom={nom} />;

interface ProprietesIdentite {
  client: ClientDeCompte;
  points: number;
  aujourdhui: Jour;
}

export function IdentiteClient({ client, points, aujourdhui }: ProprietesIdentite) {
  const { nom, genre, contact, telephone, email, note, assureur } = client;
  const anniversaire = libelleAnniversaire(client.anniversaire, aujourdhui);
  return (
    <span className="flex min-w-0 items-center gap-3 py-1.5">
      <VignetteClient client={client} />
      <span className="min-w-0">
        <span className="flex flex-wrap items-center gap-x-2 gap-y-0.5 wrap-anywhere">
          {nom}
          <BadgePoints points={points} />
          {assureur && (
            <Pastille ton="info">{traduire("Assureur · {taux} %", { taux: assureur.taux })}</Pastille>
          )}
          {anniversaire && <Pastille ton="succes">{anniversaire}</Pastille>}
        </span>
        <span className="line-clamp-1 text-xs font-normal text-encre-3">
          {joindre(genre === "entreprise" && contact, formaterTelephone(telephone), email || note)}
        </span>
      </span>
    </span>
  );
}

export function SoldeClient({ compte }: { compte: CompteClient }) {
  const { du } = compte;
  if (du === 0) return <span className="font-normal text-encre-3">{traduire("À jour")}</span>;
  if (du < 0)
    return (
      <span className="whitespace-nowrap text-succes">
        {traduire("Crédit {montant}", { montant: formaterMontant(-du) })}
      </span>
    );
  return (
    <span className="inline-flex flex-col items-end">
      <Montant valeur={du} className="font-semibold text-alerte" />
      {depassement(compte) > 0 && <Pastille ton="danger">{traduire("Plafond dépassé")}</Pastille>}
    </span>
  );
}
