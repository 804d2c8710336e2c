#include "sdk/identity/stickyid/StickyIdWrapper.h"

#include "sdk/identity/stickyid/LocalIdentityPlugin.h"

namespace sdk {

StickyIdWrapper::StickyIdWrapper()
    : StickyIdWrapper(StickyIdServiceFactory::Create(std::make_shared<LocalIdentityPlugin>())) {}

StickyId StickyIdWrapper::Get() { return services_.current ? services_.current->GetOrCreate() : StickyId(); }
StickyId StickyIdWrapper::GetLegacy() { return services_.legacy ? services_.legacy->GetOrCreate() : Get(); }
bool StickyIdWrapper::IsReady() { return services_.current && services_.current->IsReady(); }

bool StickyIdWrapper::Reset() {
  const bool isCurrentGone = !services_.current || services_.current->Reset();
  const bool isLegacyGone = !services_.legacy || services_.legacy->Reset();
  return isCurrentGone && isLegacyGone;
}

}  // namespace sdk
