#pragma once
#include "base/Errors.h"
#include "server/storage/StorageObject.h"

namespace server {

// Thrown by a flush if an object's file could not be written. Nothing of that object was written, and it stays dirty.
struct FailedToSaveLocalError : base::Error {
  FailedToSaveLocalError(std::string message, StorageObjectDefinition which, std::exception_ptr cause)
      : Error(std::move(message), std::move(cause)), Definition(std::move(which)) {}
  StorageObjectDefinition Definition;
};

}  // namespace server
