#pragma once
#include "base/Errors.h"
#include "server/storage/StorageObject.h"

namespace server {

// Thrown by a flush or a synchronization if an object's file could not be written. The former file stays as it was.
// After a flush, the object stays dirty.
struct FailedToSaveLocalError : base::Error {
  FailedToSaveLocalError(std::string message, StorageObjectDefinition which, std::exception_ptr cause)
      : Error(std::move(message), std::move(cause)), Definition(std::move(which)) {}
  StorageObjectDefinition Definition;
};

}  // namespace server
