#include "sdk/identity/IdentityLogger.h"

namespace game {

static sdk::LogCategory& Category(const char* name) {
  static sdk::LogContext& context = *new sdk::LogContext("IdentityLogger");
  return context.GetOrCreateCategory(name);
}

sdk::LogCategory& IdentityLogger::Auth() { return Category("Auth"); }
sdk::LogCategory& IdentityLogger::StickyId() { return Category("StickyId"); }

}  // namespace game
