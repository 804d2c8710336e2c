#include "debugger/pages/ServerPage.h"

#include "debugger/Screen.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"
#include "server/core/NakamaSettings.h"

namespace debugger {
using server::NakamaEnvironment;
using server::NakamaSettings;

static std::string UserId() {
  const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  return api && api->IsUserAuthenticated() ? api->UserId() : "nobody is signed in";
}

void ServerPage::SetupScreen(Screen& screen) {
  const auto settings = NakamaSettings::Load();
  if (!settings) {
    screen.Label("This build knows no game server.");
    return;
  }
  const std::string host = NakamaSettings::EnvironmentDefinition(*settings).host;
  screen.Label("Server", host.empty() ? "none" : host);
  screen.CopyToClipboard("Player", UserId);

  screen.Separator(24);
  screen.Label("From the next start on");
  screen.CreateRadioGroup();
  const std::string& custom = settings->activeCustomEnvironmentName;
  const auto add = [&](const std::string& label, bool isChosen, std::function<void()> choose) {
    screen.RadioButton(label, [choose = std::move(choose)](bool) { choose(); })
        .SetValueWithoutCallingCallback(isChosen);
  };
  add("Production", custom.empty() && settings->environment == NakamaEnvironment::Production,
      [] { NakamaSettings::CommitFromDebugger(NakamaEnvironment::Production); });
  add("Development", custom.empty() && settings->environment == NakamaEnvironment::Development,
      [] { NakamaSettings::CommitFromDebugger(NakamaEnvironment::Development); });
  for (const auto& other : settings->customEnvironments) {
    add(other.name, custom == other.name, [name = other.name] { NakamaSettings::CommitCustomFromDebugger(name); });
  }
  screen.CloseRadioGroup();
}

}  // namespace debugger
