#pragma once
#include "server/storage/StorageObject.h"

namespace server {
using StorageObjectRef = std::shared_ptr<IStorageObject>;

// Objects as JSON, in two forms: the text of the local file, and what travels to the server, which lacks sequence,
// installation and ancestor. Takes the lock of the objects that it is given. What cannot be read throws
// base::InvalidData. From any thread.
class SyncedStorageSerializer {
 public:
  struct Forms {
    std::string Local = {}, Remote = {};
    std::int64_t Sequence = 0;
  };
  static Forms Serialize(IStorageObject& object);  // all of one moment

  // With what it can read, when nobody else has the rest.
  enum class Damage { Throws, IsLeftOut };
  static StorageObjectRef DeserializeLocalSave(StorageType type, const std::string& local,
                                               Damage damage = Damage::Throws);
  static StorageObjectRef Deserialize(StorageType type, const std::string& remote);  // none of an empty text
  // The object of a local file, which may be empty, with the members that the server has in place of its own.
  static StorageObjectRef DeserializeAndMerge(StorageType type, const std::string& local, const std::string& remote);
  static StorageObjectRef DeserializeAndMerge(IStorageObject& local, const std::string& remote);  // a new one

  // Everybody who holds the target sees the source's content from now on.
  static void RefreshCachedInstance(IStorageObject& target, IStorageObject& source);
};

}  // namespace server
