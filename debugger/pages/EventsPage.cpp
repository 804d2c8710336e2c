#include "debugger/pages/EventsPage.h"

#include <algorithm>

#include "debugger/Screen.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/EnvironmentSettings.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace debugger {
using sdk::EnvironmentSettings;

static constexpr std::size_t mostEvents = 1000, longestError = 500;

EventsPage::EventsPage() {
  listening_ = sdk::MorvikAnalyticsManager::Written.Add([this](const std::string& name, const std::string& line) {
    recorded_.push_back({name, line});
    if (recorded_.size() > mostEvents) recorded_.pop_front();
  });
  sending_ = sdk::AnalyticsEventLogger::EventsSent.Add(
      [this](const std::vector<std::string>& lines, const std::string& error) { Mark(lines, error); });
}

EventsPage::~EventsPage() {
  sdk::MorvikAnalyticsManager::Written.Remove(listening_);
  sdk::AnalyticsEventLogger::EventsSent.Remove(sending_);
}

void EventsPage::Mark(const std::vector<std::string>& lines, const std::string& error) {
  std::string state = error.empty() ? "sent" : error.substr(0, longestError);
  // the error may be a web page with several lines
  std::ranges::replace_if(state, [](char byte) { return byte == '\r' || byte == '\n'; }, ' ');
  const std::set<std::string_view> sent(lines.begin(), lines.end());
  for (Recorded& event : recorded_) {
    if (sent.contains(event.line)) event.state = state;
  }
}

std::string EventsPage::Export() const {
  std::string text;
  for (const Recorded& event : recorded_) {
    if (chosen_.contains(event.name)) text += event.line + "\n";
  }
  return text;
}

void EventsPage::SetupScreen(Screen& screen) {
  screen.Label("Recorded since the start", Format("{} events", recorded_.size()));
  std::map<std::string, int> states;
  for (const Recorded& event : recorded_) ++states[event.state];
  for (const auto& [state, count] : states) screen.Label(Format("{} events", count), state);
  screen.Button("Copy the chosen events", [this] { Device::Copy(Export()); });
  std::set<std::string> names;
  for (const Recorded& event : recorded_) names.insert(event.name);
  for (const std::string& name : names) {
    screen.Toggle(name, chosen_.contains(name),
                  [this, name](bool chosen) { chosen ? void(chosen_.insert(name)) : void(chosen_.erase(name)); });
  }

  screen.Separator(24);
  screen.Label("Event server, after a restart");
  screen.CreateRadioGroup();
  for (const sdk::Server server : {sdk::Server::Tech, sdk::Server::Staging, sdk::Server::Dev}) {
    screen.RadioButton(NameOf(server), [server](bool) { EnvironmentSettings::SaveAnalyticsServer(server); })
        .SetValueWithoutCallingCallback(EnvironmentSettings::GetAnalyticsServer() == server);
  }
  screen.CloseRadioGroup();
  screen.Toggle("Collect events with version 2", EnvironmentSettings::UsesRefactoredModule(),
                EnvironmentSettings::SaveUsesRefactoredModule);
  screen.InputField("Proxy", "host...", EnvironmentSettings::SaveProxyServer, EnvironmentSettings::GetProxyServer);
}

}  // namespace debugger
