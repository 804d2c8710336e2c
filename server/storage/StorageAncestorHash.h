#pragma once
#include <optional>

#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// Whether two copies are the same is decided by hashes of their content, 40 hexadecimal digits, which do not depend on
// the order of members nor on sequence, installation and ancestor. An object's AncestorHash is that of the last version
// on which this device and the server agreed; empty when there is none. Payloads must have been written by the
// serializer: read those of the server into their class first.
class StorageAncestorHash {
 public:
  static std::string Compute(const std::string& remote);
  static std::string CanonicalText(const std::string& remote);  // that is hashed
  static std::string ComputeJsonHash(const std::string& text);  // of a text as it stands
  static std::string Compute(IStorageObject& object);
  static bool HasAgreed(IStorageObject& object);  // on any version
  // On the version of this hash, with the number before the object's. With the object's lock held.
  static void Agree(IStorageObject& object, const std::string& hash);
  // Not one that began after a sign-out; files of earlier releases have been uploaded, but carry no agreement.
  static bool KnowsServer(IStorageObject& object);
  static bool LocalUnchanged(IStorageObject& object);  // still exactly what the server has
  // The number of the server's row on which both agreed. A row below is from a backup.
  static std::int64_t AgreedSequence(const IStorageObject& object);
};

enum class StorageConflictClassification {
  Unknown = 0,
  ContentIdentical = 1,
  AncestorFastForward = 2,           // only the server has moved on
  RemoteUnchangedSinceAncestor = 3,  // only this device has
  RealConflict = 4,                  // both, or they never agreed
};
const base::EnumNames& NamesOf(StorageConflictClassification);

class StorageConflictClassifier {
 public:
  // The hash of a write whose outcome this device never learned counts as the agreement when it is given. Whoever knows
  // that of the remote copy saves the time to compute it.
  static StorageConflictClassification Classify(IStorageObject& local, IStorageObject& remote,
                                                const std::string& ownWriteHash = "",
                                                const std::string& remoteHash = "");
  static bool IsFastForwardable(StorageConflictClassification classification);  // the server's copy may be taken
  // How the analytics call what was resolved without a question; none for what was not.
  static std::optional<std::string> TryGetTrackingReason(StorageConflictClassification classification);
  // The server merely has this device's own write.
  static bool IsOwnLateCommit(const std::string& ownWriteHash, StorageConflictClassification classification);
};

}  // namespace server
