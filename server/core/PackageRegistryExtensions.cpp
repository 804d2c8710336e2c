#include "server/core/PackageRegistryExtensions.h"

#include "base/Errors.h"

namespace server {

base::SharedTask<> PackageRegistryExtensions::WhenAllPackagesInitializedAsync(
    std::shared_ptr<sdk::PackageRegistry> registry, base::CancellationToken token) {
  base::Given(registry.get(), "registry");
  const base::SharedCompletion<> initialized;
  registry->WhenAllPackagesInitialized([initialized] { initialized.TrySucceed(); });
  initialized.CancelWith(token);
  co_await initialized.Task().Anywhere();
}

}  // namespace server
