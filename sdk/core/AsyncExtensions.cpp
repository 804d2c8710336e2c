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

base::SharedTask<> AllTogether(std::vector<base::AnySharedTask> tasks) {
  const base::SharedTask<> all = base::AllOf(std::move(tasks));
  co_await base::Settled(all).Anywhere();
  if (all.Failures().size() > 1) throw base::AggregateError("One or more handlers failed.", all.Failures());
  co_await all.Anywhere();
}

}  // namespace sdk
