/**
 * Maps French accounting messages to Portuguese; keys and the names in braces must stay exactly as
 * written.
 */
export default {
  "Classe {n} · {intitule}": "Classe {n} · {intitule}",
  "Les factures des fournisseurs sont comptées toutes taxes comprises : votre comptable en sépare la TVA récupérable.":
    "As faturas dos fornecedores são contabilizadas com IVA incluído: o seu contabilista separa o IVA dedutível.",
} satisfies Record<string, string>;
