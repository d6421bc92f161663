import { X } from "lucide-react";
import { createPortal } from "react-dom";
import { type Notification, notificationsEnCours, retirer } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { classes, TONS_NOTIFICATION } from "@/ui/theme/classes";

/** The toasts, above windows and panels. The application draws it once. */
export function ZoneNotifications() {
  const liste = notificationsEnCours((etat) => etat.liste);
  return createPortal(
    <div
      aria-live="polite"
      className="pointer-events-none fixed inset-x-4 top-3 z-60 flex flex-col items-center gap-2 sm:inset-x-auto sm:top-19 sm:right-5 sm:w-96 sm:items-end"
    >
      {liste.map((notification) => (
        <Bulle key={notification.id} notification={notification} />
      ))}
    </div>,
    document.body,
  );
}

function Bulle({ notification: { id, ton, titre, detail, action, lien } }: { notification: Notification }) {
  const { icone: Symbole, couleur } = TONS_NOTIFICATION[ton];
  return (
    <div
      role="status"
      className="pointer-events-auto flex w-full animate-monter items-start gap-3 rounded-xl border border-trait bg-surface py-3 pr-2 pl-3.5 text-encre shadow-flottant sm:w-auto sm:max-w-full"
    >
      <Symbole className={classes("mt-0.5 size-5", couleur)} />
      <div className="min-w-0 flex-1 text-sm">
        <p className="font-medium wrap-anywhere">{titre}</p>
        {detail && <p className="mt-0.5 text-[13px] leading-4.5 wrap-anywhere text-encre-3">{detail}</p>}
        {(action || lien) && (
          <div className="-mb-1.5 -ml-2 flex flex-wrap">
            {action && (
              <button
                type="button"
                onClick={() => {
                  action.onClick();
                  retirer(id);
                }}
                className="h-10 rounded-lg px-2 font-semibold text-laiton hover:underline"
              >
                {action.libelle}
              </button>
            )}
            {lien && (
              <a
                href={lien.href}
                target="_blank"
                rel="noreferrer noopener"
                onClick={() => retirer(id)}
                className="flex h-10 items-center rounded-lg px-2 font-semibold text-succes hover:underline"
              >
                {lien.libelle}
              </a>
            )}
          </div>
        )}
      </div>
      <button
        type="button"
        aria-label={traduire("Fermer")}
        onClick={() => retirer(id)}
        className="-my-2 grid size-10 shrink-0 place-items-center rounded-lg text-encre-3 hover:text-encre"
      >
        <X className="size-4" />
      </button>
    </div>
  );
}
