/**
 * Maps French accounting messages to English; keys and the names in braces must stay exactly as
 * written.
 */
export default {
  "Classe {n} · {intitule}": "Class {n} · {intitule}",
  "Les factures des fournisseurs sont comptées toutes taxes comprises : votre comptable en sépare la TVA récupérable.":
    "Supplier invoices are counted including tax: your accountant separates the recoverable VAT.",
} satisfies Record<string, string>;
