#pragma once
#include "sdk/core/DiagnosticsService.h"

namespace sdk {

// Passes the exceptions in the log on to the crash service of the Vendors, unless the player has switched off "Usage
// data". Exceptions from before the player's answer to the question for consent wait for it.
class CrashLogAdapter : public ILogAdapter {
 public:
  LogChannelType ChannelFilter() const override { return LogChannelType::Remote; }
  void Debug(const LogCategory&, const std::string&) override {}
  void Info(const LogCategory&, const std::string&) override {}
  void Warn(const LogCategory&, const std::string&) override {}
  void Error(const LogCategory&, const std::string&) override {}
  void Exception(const LogCategory&, const std::exception_ptr& error) override;
  void Exception(const LogCategory& category, const std::exception_ptr& error, const std::string&) override {
    Exception(category, error);
  }
};

}  // namespace sdk
