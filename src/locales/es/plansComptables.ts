/**
 * Maps French accounting messages to Spanish; keys and the names in braces must stay exactly as
 * written.
 */
export default {
  "Classe {n} · {intitule}": "Clase {n} · {intitule}",
  "Les factures des fournisseurs sont comptées toutes taxes comprises : votre comptable en sépare la TVA récupérable.":
    "Las facturas de proveedores se contabilizan con IVA incluido: su contable separa el IVA deducible.",
} satisfies Record<string, string>;
