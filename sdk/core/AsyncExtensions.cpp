#include "sdk/core/AsyncExtensions.h"

#include <filesystem>

#include "sdk/core/LogCategory.h"

namespace sdk {

void Forget(base::AnySharedTask task, std::source_location caller) {
  if (!task) return;
  task.WhenEnded([task, caller] {
    if (!task.HasFailed()) return;
    const std::string file = std::filesystem::path(caller.file_name()).filename().string();
    for (const std::exception_ptr& error : task.Failures()) {
      CoreLog().Exception(error, base::Format("{}, line {}", file, caller.line()));
    }
  });
}

base::FreeTask<> AllTogether(std::vector<base::AnySharedTask> tasks) {
  const auto all = co_await base::Settled(base::AllOf(std::move(tasks)));
  if (all.Failures().size() > 1) throw base::AggregateError("One or more handlers failed.", all.Failures());
  co_await all;
}

}  // namespace sdk
