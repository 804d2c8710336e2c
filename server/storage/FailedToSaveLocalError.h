#pragma once
#include "base/Errors.h"
#include "server/storage/StorageObject.h"

namespace server {

// A flush fails with this when an object's file could not be written. Nothing of it was, and the object stays dirty.
struct FailedToSaveLocalError : base::Error {
  FailedToSaveLocalError(std::string message, StorageObjectDefinition which, std::exception_ptr cause)
      : Error(std::move(message), std::move(cause)), Definition(std::move(which)) {}
  StorageObjectDefinition Definition;
};

}  // namespace server
