import { BASE_PAPIER, PAGES_NUMEROTEES } from "./basePapier";

/** Three layouts of a business paper; its colours come with its body. */
export const STYLE_DOCUMENT_A4 = `${BASE_PAPIER}
@page { size: A4; margin: 12mm 13mm 8mm; }
body { margin: 0; color: #101828; font: 9.5pt/1.3 Inter, Arial, sans-serif; overflow-wrap: anywhere; -webkit-print-color-adjust: exact; print-color-adjust: exact; }
b { font-weight: 700; }
.doc { width: 100%; border-spacing: 0; }
.doc > * > tr { break-inside: auto; }
.doc > * > tr > td { padding: 0; }
.doc > tfoot td { height: 9mm; }
header { display: flex; justify-content: space-between; gap: 8mm; margin-bottom: 5mm; padding-bottom: 4mm; border-bottom: .6mm solid var(--accent); }
.marque { display: flex; gap: 4mm; min-width: 0; }
.logo { flex: none; align-self: flex-start; max-width: 42mm; max-height: 22mm; object-fit: contain; }
.emetteur { min-width: 0; color: #475467; }
.emetteur b { display: block; color: var(--encre); font-size: 13.5pt; line-height: 1.25; }
.slogan { font-size: 9pt; font-style: italic; }
.titre { flex: none; max-width: 80mm; color: #344054; font-size: 9pt; text-align: right; }
h1 { margin: 0; color: var(--encre); font-size: 17pt; line-height: 1.1; letter-spacing: .03em; white-space: nowrap; }
.numero { margin: 1.5mm 0 1mm; color: #101828; font-size: 11pt; font-weight: 700; }
.etiquette { color: var(--encre); font-size: 7.5pt; font-weight: 700; letter-spacing: .08em; text-transform: uppercase; }
.parties { display: flex; gap: 6mm; margin-bottom: 4mm; }
.sujet { display: flex; flex: 1; flex-direction: column; gap: 2mm; min-width: 0; }
.coordonnees { color: #475467; font-size: 8.5pt; }
.client { box-sizing: border-box; flex: none; width: 48%; margin-left: auto; padding: 3mm 4mm; border: .3mm solid #D0D5DD; border-radius: 2mm; color: #344054; font-size: 9pt; break-inside: avoid; }
.client b { display: block; color: #101828; font-size: 11pt; }
.objet { margin-top: auto; color: #101828; font-size: 9.5pt; font-weight: 700; }
table { font: inherit; }
th, td { text-align: left; vertical-align: top; }
.lignes, .totaux { border-collapse: collapse; }
.r { text-align: right; white-space: nowrap; }
.lignes { width: 100%; }
.lignes th.r { width: 1%; }
.lignes th, .article td { padding: 1.2mm 2.5mm; }
.lignes th { background: var(--clair); color: var(--encre); font-size: 7.8pt; letter-spacing: .04em; text-transform: uppercase; white-space: nowrap; }
.article td { border-bottom: .2mm solid #E4E7EC; }
.article td:first-child { white-space: pre-line; }
.suite { padding: 0; }
.bas { position: relative; margin-top: 3mm; break-inside: avoid; }
.bas:has(.tampon) { min-height: 20mm; }
.totaux { width: 46%; margin-left: auto; }
.totaux td { padding: .7mm 2.5mm; border-bottom: .2mm solid #E4E7EC; }
.totaux .net td { padding: 1.2mm 2.5mm; font-size: 11.5pt; font-weight: 700; }
.tampon { position: absolute; top: 4mm; left: 4mm; padding: 1.5mm 4mm; border: .8mm solid; border-radius: 2mm; font-size: 16pt; font-weight: 800; letter-spacing: .12em; opacity: .8; transform: rotate(-10deg); }
.succes { color: #067647; }
.danger { color: #B42318; }
.neutre { color: #667085; }
.lettres { margin-top: 3mm; font-style: italic; break-inside: avoid; }
.encadres { display: flex; gap: 5mm; margin-top: 4mm; break-inside: avoid; }
.encadre { flex: auto; min-width: 45%; box-sizing: border-box; padding: 3mm 4mm; border: .2mm solid var(--clair); border-radius: 2mm; background: var(--tres-clair); font-size: 8.5pt; white-space: pre-line; }
.mentions { margin-top: 3mm; color: #475467; font-size: 8.5pt; white-space: pre-line; }
.signatures { display: flex; gap: 14mm; margin-top: 7mm; }
.signataire { flex: 1; min-width: 0; min-height: 28mm; padding-top: 2mm; border-top: .3mm solid #101828; font-size: 9pt; }
.visa { position: relative; height: 22mm; margin-top: 1mm; }
.visa img { position: absolute; object-fit: contain; }
.cachet { top: 0; left: 4mm; max-width: 34mm; max-height: 22mm; opacity: .92; }
.signature { top: 4mm; left: 16mm; max-width: 44mm; max-height: 18mm; }
footer { position: fixed; right: 0; bottom: 0; left: 0; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; padding-top: 1.5mm; border-top: .2mm solid #E4E7EC; color: #667085; font-size: 7.8pt; }
footer b { color: var(--encre); }

.classique .lignes th, .classique .article td { border: .2mm solid #98A2B3; }
.classique .net td { border-bottom: .6mm solid var(--accent); color: var(--encre); }

.moderne header { margin-bottom: 0; padding-top: 6mm; border-top: 2.2mm solid var(--accent); border-bottom: 0; }
.moderne .client { border-color: var(--clair); background: var(--tres-clair); }
.moderne .lignes th { border-bottom: .4mm solid var(--accent); }
.moderne .article:nth-child(odd) td { background: #FAFBFC; }

.bandeau header { padding: 5mm 6mm; border: 0; border-radius: 3mm; background: var(--accent); }
.bandeau header * { color: var(--sur); }
.bandeau .logo { padding: 1.5mm; border-radius: 2mm; background: #fff; }

.moderne .net td, .bandeau .net td, .bandeau .lignes th { border: 0; background: var(--accent); color: var(--sur); }
.moderne .net td + td, .bandeau .net td + td, .bandeau .lignes th + th { box-shadow: -.5mm 0 var(--accent); }
${PAGES_NUMEROTEES}`;
