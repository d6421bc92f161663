/** One word for each thing, in every language: what the translation of a French word begins with. */
interface Terme {
  /**
   * Matches whole words, while the three translations need only match the beginning of one.
   */
  francais: RegExp;
  en: RegExp;
  es: RegExp;
  pt: RegExp;
}

/**
 * `tab` finds "tabs" but not "stable". `\p{L}` is used because `\b` doesn't take accented letters
 * for letters, and it needs the `u` flag. Without the group, the check before the word would hold
 * for the first of several `|` choices only.
 */
const mot = (debuts: string) => new RegExp(`(?<!\\p{L})(?:${debuts})`, "iu");

/**
 * Each cell is the source of a pattern, so `|` separates accepted words and backslashes are
 * doubled. The French cell has to spell out its endings, as in `clients?`; the others stop where
 * the endings begin to differ, as `propietari` does for "propietario" and "propietaria". The
 * conditions in brackets leave out set phrases where the word means something else: "crédit
 * client" doesn't call for a word of the `clients?` row.
 */
const TERMES: readonly [francais: string, en: string, es: string, pt: string][] = [
  // People and places
  ["établissements?", "venue|business", "establecimiento", "estabelecimento"],
  ["propriétaires?", "owner", "propietari", "proprietári"],
  ["gérants?", "manager", "gerente", "gerente"],
  ["caissiers?", "cashier", "cajero|caja", "operador de caixa|caixa"],
  [
    "(?<!crédit )clients?",
    "customer|guest|client|private|check-|no-show",
    "cliente|huésped|particular",
    "cliente|hóspede|particular",
  ],
  ["fournisseurs?", "supplier|provider", "proveedor", "fornecedor|prestador"],
  ["employés?", "employee|employed", "empleado|trabaj", "funcionário|trabalh"],
  ["comptables?", "account", "contable", "contabilist|contas"],
  // Till and sale
  ["espèces", "cash", "efectivo", "numerário"],
  ["(?<!fond de )tiroir", "drawer", "cajón", "gaveta"],
  ["(?<!fermer le )tickets?(?! de dépôt)", "receipt", "ticket", "talão|talões"],
  ["additions?", "bill", "cuenta", "conta"],
  ["paniers?", "basket", "cesta|compra media", "cesto|compra média"],
  ["remises?(?!¦statut| (?:au|en|de la|du|par) )", "discount", "descuento", "desconto"],
  ["ardoises?", "tab|credit limit", "fiad|límite de crédito", "fiad|limite de crédito"],
  ["(?<!avances et )acomptes?", "deposit", "anticipo", "adiantamento"],
  ["cautions?", "security|the deposit goes", "fianza", "cauç"],
  ["pourboires?", "tip", "propina", "gorjeta"],
  ["consignes?(?! de sécurité)", "deposit", "depósito", "depósito"],
  ["mises? de côté", "layaway|set aside", "apartad", "reserva"],
  ["forfaits?", "pack", "paquete", "pacote"],
  // Stock and purchasing
  ["inventaires?", "stock count|count", "inventario", "inventário"],
  ["emballages?", "container|packaging", "envase", "vasilhame|embalage"],
  ["bons? de commande", "purchase order|order", "[oó]rden", "nota de encomenda|notas de encomenda|encomenda"],
  ["bons? de livraison", "delivery note", "nota de entrega|notas de entrega", "guia"],
  ["devis", "quote", "presupuesto", "orçamento"],
  ["factures?", "invoic|electricity bill", "factura", "fatura"],
  // Service, bookings, stays, workshop
  ["rendez-vous(?! médical)", "appointment|booking|walk-in", "cita", "marcaç|marque"],
  ["(?<!carte de )séjours?", "stay|tourist tax", "estancia|turística", "estadia|turística"],
  ["chambres?", "room", "habitaci", "quarto"],
  ["ordonnances?", "prescription", "receta", "receita"],
  ["taxe de séjour", "tourist tax", "tasa turística", "taxa turística"],
  // What people press
  ["enregistrer", "save|saving|record", "guardar|registrar", "guardar|registar"],
  ["supprimer", "delete|deleting", "elimin", "elimin"],
];

/**
 * The French word must also end where the match ends: `additions?` finds "additions" but not
 * "additionner". There is no `g` flag, so these shared patterns keep no position from one `test`
 * to the next.
 */
export const GLOSSAIRE: readonly Terme[] = TERMES.map(([francais, en, es, pt]) => ({
  francais: new RegExp(`(?<!\\p{L})(?:${francais})(?!\\p{L})`, "iu"),
  en: mot(en),
  es: mot(es),
  pt: mot(pt),
}));
