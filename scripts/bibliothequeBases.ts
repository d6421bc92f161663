import type { Plugin } from "vite";

/** What tills need of the database library and it has no setting for, by the text that it replaces. */
const CORRECTIONS: readonly (readonly [string, string])[] = [
  // It keeps the number of documents up to date with each write, and counts them all again whenever it opens.
  [
    `var index = txn.objectStore(DOC_STORE).index('deletedOrLocal');
  index.count(IDBKeyRange.only('0')).onsuccess = function (e) {
    cb(e.target.result);
  };`,
    `txn.objectStore(META_STORE).get(META_STORE).onsuccess = function (e) {
    cb(e.target.result ? e.target.result.docCount : 0);
  };`,
  ],
  // A write tells how surely it must be on the disk before it is called done.
  [
    "function openTransactionSafely(idb, stores, mode) {",
    "function openTransactionSafely(idb, stores, mode, options) {",
  ],
  ["txn: idb.transaction(stores, mode)", "txn: idb.transaction(stores, mode, options)"],
  [
    `META_STORE
    ];
    var txnResult = openTransactionSafely(idb, stores, 'readwrite');`,
    `META_STORE
    ];
    var txnResult = openTransactionSafely(idb, stores, 'readwrite', { durability: opts.durability });`,
  ],
];

/** Fails when a new version of the library no longer has one of these texts: see then what it does in their place. */
export const bibliothequeBases: Plugin = {
  name: "bibliotheque-bases",
  transform: {
    filter: { id: /pouchdb-browser\/lib\/index/ },
    handler(code) {
      return CORRECTIONS.reduce((texte, [ancien, nouveau]) => {
        if (texte.split(ancien).length !== 2) this.error(`The database library has changed: ${ancien}`);
        return texte.replace(ancien, () => nouveau);
      }, code);
    },
  },
};
