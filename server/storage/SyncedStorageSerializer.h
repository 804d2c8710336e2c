#pragma once
#include "server/storage/StorageObject.h"

namespace server {
using StorageObjectRef = std::shared_ptr<IStorageObject>;

// Converts objects to JSON, in two forms: the text of the local file, and the text for the server. The second text
// lacks the values that only the storage writes, such as Sequence (see IStorageObject). Locks the objects that are
// passed in. Throws base::InvalidData for unreadable texts. Thread-safe.
class SyncedStorageSerializer {
 public:
  struct Forms {
    std::string Local = {}, Remote = {};
    std::int64_t Sequence = 0;
  };
  static Forms Serialize(IStorageObject& object);  // both forms from the same moment

  // IsLeftOut skips unreadable parts, but still throws if the text is no JSON object, such as a file that was cut off.
  // Use it if there is no other copy.
  enum class Damage { Throws, IsLeftOut };
  static StorageObjectRef DeserializeLocalSave(StorageType type, const std::string& local,
                                               Damage damage = Damage::Throws);
  static StorageObjectRef Deserialize(StorageType type, const std::string& remote);  // null for an empty text
  // Creates an object from a local file, which may be empty, and replaces the members that the server's text has.
  static StorageObjectRef DeserializeAndMerge(StorageType type, const std::string& local, const std::string& remote);
  // Returns a new object.
  static StorageObjectRef DeserializeAndMerge(IStorageObject& local, const std::string& remote);

  // Copies the content of `source` to `target`, so that all holders of `target` see it.
  static void RefreshCachedInstance(IStorageObject& target, IStorageObject& source);
};

}  // namespace server
