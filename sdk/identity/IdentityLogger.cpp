#include "sdk/identity/IdentityLogger.h"

namespace sdk {

static LogCategory& Category(const char* name) {
  static LogContext& context = *new LogContext("IdentityLogger");
  return context.GetOrCreateCategory(name);
}

LogCategory& IdentityLogger::Auth() { return Category("Auth"); }
LogCategory& IdentityLogger::StickyId() { return Category("StickyId"); }

}  // namespace sdk
