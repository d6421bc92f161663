import type { Client } from "@/core/data/documents/ventes";

export const normaliserCarte = (code: string): string => code.replace(/\s+/g, "").toUpperCase();

/** `code` is normalised; a client without a card has the empty code. */
export const codeCarteValide = (code: string): boolean => code === "" || /^[A-Z0-9-]{4,40}$/.test(code);

/** Client who already holds the card: each card has one active client. */
export function clientParCarte<C extends Pick<Client, "_id" | "actif" | "carte">>(
  comptes: Iterable<{ client: C }>,
  code: string,
  clientId?: string,
): C | undefined {
  const cherche = normaliserCarte(code);
  if (!cherche) return undefined;
  for (const { client } of comptes) {
    const { _id, actif, carte } = client;
    if (_id !== clientId && actif !== false && carte && normaliserCarte(carte) === cherche) return client;
  }
  return undefined;
}
