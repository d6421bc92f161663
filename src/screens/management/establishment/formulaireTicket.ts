/*
 * Converts the settings of the printed ticket to flat form values and back. valeursTicket fills in
 * a value for most of what is absent, and documentsSaisis does the reverse, turning values equal
 * to those defaults into undefined before sansNuls. The two must agree on each default, or opening
 * and saving the form would change the settings.
 */
import type { JourSaisi } from "@/core/data/documents/formes";
import type { ReglagesDocuments, ReglagesTicket } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import type { Erreurs } from "@/ui/forms/formulaire";

export interface ValeursTicket {
  /** Absent: the one of the sector. */
  modele: ReglagesTicket["modele"];
  /** A data address: every paper of the establishment carries it. */
  image: string | undefined;
  /** The ticket shows it too. */
  logo: boolean;
  message: string;
  moment: string;
  jusquau: JourSaisi;
  lien: string;
  legende: string;
  pourboire: readonly number[];
  serviceNonCompris: boolean;
  echange: string;
}

/**
 * An absent logo setting counts as shown; only an explicit false hides it. documentsSaisis relies
 * on this when it writes false or nothing.
 */
export function valeursTicket({ logo: image, ticket = {} }: ReglagesDocuments = {}): ValeursTicket {
  const { messageMoment, qr } = ticket;
  return {
    image,
    modele: ticket.modele,
    logo: ticket.logo !== false,
    message: ticket.message ?? "",
    moment: messageMoment?.texte ?? "",
    jusquau: messageMoment?.jusquau ?? "",
    lien: qr?.lien ?? "",
    legende: qr?.legende ?? "",
    pourboire: ticket.pourboire ?? [],
    serviceNonCompris: ticket.serviceNonCompris ?? false,
    echange: ticket.echange ?? "",
  };
}

/**
 * An empty link passes. Otherwise it must start with http or https, in any letter case, and hold
 * no space inside.
 */
export const verifierTicket = ({ lien }: ValeursTicket): Erreurs<ValeursTicket> => ({
  lien: !/^(https?:\/\/\S+)?$/i.test(lien.trim()) && traduire("Adresse web commençant par https://"),
});

/** What the settings store: nothing for what stays as the application has it. */
export function documentsSaisis(valeurs: ValeursTicket): Pick<ReglagesDocuments, "logo" | "ticket"> {
  const { modele, logo, jusquau, pourboire, serviceNonCompris } = valeurs;
  const [message, texte, lien, legende, echange] = [
    valeurs.message.trim(),
    valeurs.moment.trim(),
    valeurs.lien.trim(),
    valeurs.legende.trim(),
    valeurs.echange.trim(),
  ];
  // The temporary message needs both its text and its last day; with one of them missing, neither
  // is kept. A legend likewise goes with its link and is dropped without one.
  const ticket: ReglagesTicket = sansNuls({
    modele,
    logo: logo ? undefined : false,
    message: message || undefined,
    messageMoment: texte && jusquau ? { texte, jusquau } : undefined,
    qr: lien ? { lien, ...(legende && { legende }) } : undefined,
    pourboire: pourboire.length ? [...pourboire] : undefined,
    serviceNonCompris: serviceNonCompris || undefined,
    echange: echange || undefined,
  });
  // Two fields share a name: this outer logo is the image itself, the one inside the ticket is the
  // switch that hides it.
  return sansNuls({ logo: valeurs.image, ticket });
}
