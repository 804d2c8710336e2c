/*
 * Gives the server code its log categories, each looked up by name in one shared context that is
 * made on first use.
 */
#include "server/core/tracking/NakamaLogger.h"

namespace server {

sdk::LogContext& NakamaLogger::Context() {
  // Never deleted, so code that logs while static objects are destroyed at exit still finds the
  // context.
  static sdk::LogContext& context = *new sdk::LogContext("NakamaLogger");
  return context;
}
// Asks the context on each call and keeps no reference of its own.
static sdk::LogCategory& Category(const char* name) { return NakamaLogger::Context().GetOrCreateCategory(name); }

sdk::LogCategory& NakamaLogger::Server() { return Category("Server"); }
sdk::LogCategory& NakamaLogger::Auth() { return Category("Auth"); }
sdk::LogCategory& NakamaLogger::Accounts() { return Category("Accounts"); }
sdk::LogCategory& NakamaLogger::Linking() { return Category("Linking"); }
sdk::LogCategory& NakamaLogger::Tracking() { return Category("Tracking"); }
sdk::LogCategory& NakamaLogger::Build() { return Category("Build"); }
sdk::LogCategory& NakamaLogger::PlayerProfile() { return Category("PlayerProfile"); }
sdk::LogCategory& NakamaLogger::Fcm() { return Category("Fcm"); }
sdk::LogCategory& NakamaLogger::Presence() { return Category("Presence"); }
sdk::LogCategory& NakamaLogger::Analytics() { return Category("Analytics"); }

}  // namespace server
