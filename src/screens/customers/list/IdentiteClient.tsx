/*
 * Draws how a client appears in a row: a picture, the name with its badges and a line of details,
 * and separately the balance with its warning. VignetteClient is also exported on its own, and
 * IdentiteClient reuses it in the small size. SoldeClient stands apart because it reads the whole
 * account, not just the client.
 */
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
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";

interface ProprietesVignette {
  client: ClientDeCompte;
  taille?: "sm" | "md";
}

/**
 * A company gets a building icon and anyone else an avatar drawn from the name. When taille is
 * left out, the company tile takes the larger size.
 */
export const VignetteClient = ({ client: { nom, genre }, taille }: ProprietesVignette) =>
  genre === "entreprise" ? (
    <TuileIcone icone={Building2} className={taille === "sm" ? "size-8" : "size-10"} />
  ) : (
    <AvatarTeinte nom={nom} taille={taille} />
  );

interface ProprietesIdentite {
  client: ClientDeCompte;
  points: number;
  aujourdhui: Jour;
  /** Among others who aren't. */
  archive: boolean;
}

/**
 * The contact is joined in for companies only, and the note appears only when there is no e-mail.
 * An insurer gets a badge with its rate.
 */
export function IdentiteClient({ client, points, aujourdhui, archive }: ProprietesIdentite) {
  const { nom, genre, contact, telephone, email, note, assureur } = client;
  // Can be empty, in which case no birthday badge is drawn.
  const anniversaire = libelleAnniversaire(client.anniversaire, aujourdhui);
  return (
    <IdentiteLigne
      image={<VignetteClient client={client} taille="sm" />}
      nom={nom}
      marques={
        <>
          {archive && <Pastille>{traduire("Archivé")}</Pastille>}
          <BadgePoints points={points} />
          {assureur && (
            <Pastille ton="info">{traduire("Assureur · {taux} %", { taux: assureur.taux })}</Pastille>
          )}
          {anniversaire && <Pastille ton="succes">{anniversaire}</Pastille>}
        </>
      }
      detail={joindre(genre === "entreprise" && contact, formaterTelephone(telephone), email || note)}
    />
  );
}

/**
 * The sign of du carries the meaning: positive is owed by the client, negative is credit in their
 * favour, zero is settled.
 */
export function SoldeClient({ compte }: { compte: CompteClient }) {
  const { du } = compte;
  if (du === 0) return <span className="font-normal text-encre-3">{traduire("À jour")}</span>;
  // The amount is negated for display, as the word already tells the direction: a du of -1,500
  // reads as a credit of 1,500.
  if (du < 0)
    return (
      <span className="whitespace-nowrap text-succes">
        {traduire("Crédit {montant}", { montant: formaterMontant(-du) })}
      </span>
    );
  // Only a positive balance gets here, so the badge for an exceeded limit can't appear beside a
  // credit.
  return (
    <span className="inline-flex flex-col items-end">
      <Montant valeur={du} className="font-semibold text-alerte" />
      {depassement(compte) > 0 && <Pastille ton="danger">{traduire("Plafond dépassé")}</Pastille>}
    </span>
  );
}
