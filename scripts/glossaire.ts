/** One word for each thing, in every language. */
interface Terme {
  francais: RegExp;
  /** Texts where the French word means something else. */
  sauf?: RegExp;
  en: RegExp;
  es: RegExp;
  pt: RegExp;
}

export const GLOSSAIRE: readonly Terme[] = [
  { francais: /fournisseurs?/i, en: /supplier/i, es: /proveedor/i, pt: /fornecedor/i },
  { francais: /\bétablissements?/i, en: /venue|business/i, es: /establecimiento/i, pt: /estabelecimento/i },
];
