#pragma once
#include <optional>

#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// Compares copies by hashes of their content, with 40 hexadecimal digits. The hashes do not depend on the order of
// members, nor on the values that only the storage writes, such as Sequence (see IStorageObject). An object's
// AncestorHash is the hash of the last version on which this device and the server agreed; empty if there is none.
class StorageAncestorHash {
 public:
  // `remote` must be the text that this device's SyncedStorageSerializer has written for an upload. To get the hash of
  // a row from the server, convert the row to an object first.
  static std::string Compute(const std::string& remote);
  static std::string CanonicalText(const std::string& remote);  // the text that is hashed
  static std::string ComputeJsonHash(const std::string& text);  // hashes the text unchanged
  static std::string Compute(IStorageObject& object);
  static bool HasAgreed(IStorageObject& object);  // whether there is an agreed version
  // Makes the version with this hash the agreed one. Its row on the server then counts as number Sequence() - 1; if it
  // has another number, set AncestorSequence afterwards. Call with the object's lock held.
  static void Agree(IStorageObject& object, const std::string& hash);
  // Whether the object is based on data that the server has. False for every new object until its first upload. True
  // for uploaded files of earlier releases, although they have no AncestorHash.
  static bool KnowsServer(IStorageObject& object);
  static bool LocalUnchanged(IStorageObject& object);  // whether the object equals the agreed version
  // The server's sequence number of the agreed version. If a row has a lower number, the server was restored from a
  // backup.
  static std::int64_t AgreedSequence(const IStorageObject& object);
};

enum class StorageConflictClassification {
  Unknown = 0,
  ContentIdentical = 1,
  AncestorFastForward = 2,           // only the server's copy has changed
  RemoteUnchangedSinceAncestor = 3,  // only this device's copy has changed
  RealConflict = 4,                  // both have changed, or there is no agreed version
};
const base::EnumNames& NamesOf(StorageConflictClassification);

class StorageConflictClassifier {
 public:
  // Pass `ownWriteHash` if this device has written without learning the outcome: it then counts as the agreed version.
  // Pass `remoteHash` if it is known, to save its computation.
  static StorageConflictClassification Classify(IStorageObject& local, IStorageObject& remote,
                                                const std::string& ownWriteHash = "",
                                                const std::string& remoteHash = "");
  // Whether the server has this device's own write, and only this device has changed the object since.
  static bool IsOwnLateCommit(const std::string& ownWriteHash, StorageConflictClassification classification);

  // ---- for callers outside this game ----
  // Whether the server's copy may replace the device's.
  static bool IsFastForwardable(StorageConflictClassification classification);
  // Returns the name for analytics of a conflict that was resolved automatically; empty for other conflicts.
  static std::optional<std::string> TryGetTrackingReason(StorageConflictClassification classification);
};

}  // namespace server
