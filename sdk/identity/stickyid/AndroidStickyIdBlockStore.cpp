#include "sdk/identity/stickyid/AndroidStickyIdBlockStore.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {
static constexpr const char* tag = "[AndroidStickyIdBlockStore]";

bool AndroidStickyIdBlockStore::IsAvailable() {
  if (isAvailable_) return *isAvailable_;
  try {
    isAvailable_ = plugin_->HasBlockStore();
    IdentityLogger::StickyId().Info(
        "{} {}", tag,
        *isAvailable_ ? "Block Store available." : "Google Play services unavailable; Key/Value backup only.");
  } catch (...) {
    isAvailable_ = false;
    IdentityLogger::StickyId().Info("{} Block Store bridge not in this build; Key/Value backup only ({}).", tag,
                                    base::MessageOf(std::current_exception()));
  }
  return *isAvailable_;
}

void AndroidStickyIdBlockStore::Call(const char* name, const std::function<void()>& action) {
  if (!IsAvailable()) return;
  try {
    action();
  } catch (...) {
    IdentityLogger::StickyId().Warn("{} {} failed: {}", tag, name, base::MessageOf(std::current_exception()));
  }
}

AndroidStickyIdBlockStore::State AndroidStickyIdBlockStore::RetrieveState() {
  State state = State::Failed;
  Call("getRetrieveState", [&] { state = plugin_->GetRetrieveState(); });
  return state;
}

std::optional<std::string> AndroidStickyIdBlockStore::RetrievedId() {
  std::optional<std::string> id;
  Call("getRetrievedId", [&] { id = plugin_->GetRetrievedId(); });
  return id && base::IsBlank(*id) ? "" : id;
}

}  // namespace game
