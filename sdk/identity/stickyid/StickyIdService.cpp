#include "sdk/identity/stickyid/StickyIdService.h"

#include "base/Errors.h"
#include "base/Letters.h"

namespace sdk {

StickyIdService::StickyIdService(std::shared_ptr<IStickyIdProvider> provider, std::shared_ptr<IStickyIdStorage> storage)
    : provider_(base::Given(std::move(provider), "provider")), storage_(base::Given(std::move(storage), "storage")) {}

StickyId StickyIdService::GetOrCreate() {
  if (!IsReady()) return {};
  if (std::string id = storage_->Load(); !base::IsBlank(id)) return {std::move(id), true};
  std::string made = provider_->GetStickyId();
  const bool isPersisted = storage_->Save(made);
  return {std::move(made), isPersisted};
}

bool StickyIdService::Reset() {
  const bool isDeleted = storage_->Delete();
  provider_->Reset();
  return isDeleted;
}

}  // namespace sdk
