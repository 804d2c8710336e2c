#include "sdk/core/LogCategory.h"

#include <ctime>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace sdk {
namespace {
class LocalLog : public LogAdapter {
 public:
  LogChannelType ChannelFilter() const override { return LogChannelType::Local; }
  void Write(const LogCategory&, LogVerbosity level, const std::string& line, const std::exception_ptr&) override {
    const auto known = level == LogVerbosity::Error     ? base::LogLevel::Error
                       : level == LogVerbosity::Warning ? base::LogLevel::Warning
                                                        : base::LogLevel::Info;
    base::Log(known, line);
  }
};

bool Covers(LogChannelType channel, LogChannelType filter) {
  return (static_cast<int>(channel) & static_cast<int>(filter)) == static_cast<int>(filter);
}

std::string LocalTime() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return base::Format("[{:02}:{:02}:{:02}] ", local.tm_hour, local.tm_min, local.tm_sec);
}
}  // namespace

LogCategory::LogCategory(std::string name, LogChannelType channel) : name_(std::move(name)), channel_(channel) {
  if (!base::IsBlank(name_)) return;
  base::LogError("Category name cannot be null or whitespace");
  name_ = "Unknown";
}

bool LogCategory::Passes(LogVerbosity level) const {
  if (level == LogVerbosity::Error) return true;
  if (!Enabled) return false;
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  return !diagnostics || (diagnostics->RuntimeDebugLogsEnabled && diagnostics->Verbosity <= level);
}

void LogCategory::Exception(const std::exception_ptr& error, std::string_view text) const {
  const std::string message = base::Describe(error);
  Dispatch(LogVerbosity::Error, "", text.empty() ? message : std::string(text) + ": " + message, error);
}

void LogCategory::Dispatch(LogVerbosity level, std::string_view tag, const std::string& text,
                           const std::exception_ptr& error) const {
  static LocalLog local;
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  std::string line = diagnostics && diagnostics->EnableLogTimestamps ? LocalTime() : "";
  line += name_ + ": ";
  if (!tag.empty()) line += "[" + std::string(tag) + "] ";
  line += text;
  if (Covers(channel_, LogChannelType::Local)) local.Write(*this, level, line, error);
  if (!diagnostics) return;
  for (const auto& adapter : diagnostics->Adapters()) {
    if (Covers(channel_, adapter->ChannelFilter())) adapter->Write(*this, level, line, error);
  }
}

LogCategory& LogContext::GetOrCreateCategory(const std::string& name, LogChannelType channel) {
  const std::lock_guard lock(mutex_);
  auto& category = categories_[name];
  if (!category) category = std::make_unique<LogCategory>(name.empty() ? "" : name_ + "." + name, channel);
  return *category;
}

LogCategory& CoreLog() {
  static LogCategory& core = *new LogCategory("CoreLogger.Core");
  return core;
}

void DiagnosticsService::Register(std::shared_ptr<LogAdapter> adapter) {
  if (!adapter) return base::LogError("adapter cannot be null");
  const std::lock_guard lock(mutex_);
  adapters_.push_back(std::move(adapter));
}

std::vector<std::shared_ptr<LogAdapter>> DiagnosticsService::Adapters() const {
  const std::lock_guard lock(mutex_);
  return adapters_;
}

}  // namespace sdk
