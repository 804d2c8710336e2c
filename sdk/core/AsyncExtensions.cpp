#include "sdk/core/AsyncExtensions.h"

#include <filesystem>

#include "sdk/core/LogCategory.h"

namespace sdk {

void Forget(base::AnySharedTask task, std::source_location caller) {
  if (!task) return;
  task.WhenEnded([task, caller] {
    if (!task.HasFailed()) return;
    const std::string file = std::filesystem::path(caller.file_name()).filename().string();
    CoreLog().Exception(task.Failure(), base::Format("{}, line {}", file, caller.line()));
  });
}

}  // namespace sdk
