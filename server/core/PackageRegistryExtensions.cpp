/*
 * Turns the registry's callback into a task that a coroutine can await. The callback and the token
 * race, and the first of them ends the task.
 */
#include "server/core/PackageRegistryExtensions.h"

#include "base/Errors.h"

namespace server {

base::FreeTask<> PackageRegistryExtensions::WhenAllPackagesInitializedAsync(
    std::shared_ptr<sdk::PackageRegistry> registry, base::CancellationToken token) {
  base::Given(registry.get(), "registry");
  const base::SharedCompletion<> initialized;
  registry->WhenAllPackagesInitialized([initialized] { initialized.TrySucceed(); });
  initialized.CancelWith(token);
  co_await initialized.Task();
}

}  // namespace server
