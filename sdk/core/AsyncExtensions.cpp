#include "sdk/core/AsyncExtensions.h"

#include "sdk/core/LogCategory.h"

namespace sdk {

void Forget(base::AnySharedTask task) {
  if (!task) return;
  task.WhenEnded([task] {
    if (task.HasFailed()) CoreLog().Exception(task.Failure());
  });
}

}  // namespace sdk
