#pragma once
#include <cstdlib>
#include <functional>
#include <initializer_list>
#include <string>

#include "app/DrivenGame.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/CloudObjects.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/WalletData.h"
#include "sdk/core/FileKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "sdk/identity/stickyid/StickyIdWrapper.h"
#include "server/core/INakamaApiService.h"
#include "server/core/settings/NakamaSettings.h"
#include "tests/engine/OwnProcess.h"
#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/StandInStorage.h"

// The whole game on a phone, and the server that it plays with over a real connection. The test sees both, and can
// disturb them. Only one in a process.
class Phone {
 public:
  explicit Phone(std::function<void(server::NakamaSettingsAsset&)> change = {})
      : game([url = network.Url(), change = std::move(change)] {
          server::NakamaSettings::Pretend(url, change);
          app::StartGame();
        }) {
    setenv("TOWER_SERVER", network.Url().c_str(), 1);
    sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::FirstPerson;
    for (const char* key : {"currentMaxLevel", "currentLevel"}) engine::Preferences::Set(key, FirstLevel);
    engine::Preferences::Set("currency", 1250);
    engine::Preferences::Set("raceNextTimeToAsk", 999);
  }
  static constexpr int FirstLevel = 13;  // far enough for the home screen
  static constexpr const char *Safe = "PROGRESS SAVED WITH GOOGLE", *Invitation = "Sign in with Google";

  static std::string SignedIn() {
    const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
    return api ? api->UserId() : "";
  }

  // Call it before the first frame. Prepares a phone whose earlier release used another device id: that id leads to the
  // player's account, and the keychain has a session. Returns the player's user id.
  std::string ComeFromEarlierRelease() {
    base::MainThread::Adopt();  // the id is not passed on to other code
    formerId = sdk::StickyIdWrapper().GetLegacy().id;
    const server::Session session = accounts.SignIn(formerId);
    sdk::FileKeychainService keychain(std::make_shared<sdk::CompressedFileSystem>());
    keychain.SetString("nakama.token", session.Token);
    keychain.SetString("nakama.refresh_token", session.RefreshToken);
    return session.UserId;
  }
  std::string formerId;

  // Stores progress that the player has made on another phone.
  void PutIntoCloud(const std::string& user, int level, int coins) {
    game::ProgressData progress;
    progress.MaxLevel = progress.CurrentLevel = level;
    Put<game::ProgressCloudObject>(user, progress);
    Put<game::WalletCloudObject>(user, game::WalletData::FromBalances(coins, 3));
  }

  bool Until(const std::function<bool()>& holds, double seconds) {
    for (int left = game.FramesIn(seconds); left > 0 && !holds(); --left) game.RunFrame();
    return holds();
  }
  static bool Sees(const char* name) { return app::FindSeen(name).has_value(); }

  // Taps the first of `ways` that is visible, until `goal` holds. If none is visible for some seconds, closes what is
  // open.
  bool Reach(const std::function<bool()>& goal, std::initializer_list<const char*> ways, double seconds = 200) {
    int idle = 0;
    for (const base::Date start = game.date; !goal() && game.date.SecondsSince(start) < seconds; Until(goal, 1)) {
      idle = app::TapOneOf(game, ways) ? 0 : idle + 1;
      if (idle > 3) app::TapOneOf(game, {"Close"});
    }
    return goal();
  }
  bool Reach(const char* seen, std::initializer_list<const char*> ways, double seconds = 200) {
    return Reach([seen] { return Sees(seen); }, ways, seconds);
  }

  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInAccounts accounts{server};
  StandInPresence presence{server};
  StandInStorage cloud{server};
  const StandInNetwork network{server};
  app::DrivenGame game;

 private:
  template <class Object, class Section>
  void Put(const std::string& user, const Section& section) {
    Object object;
    object.UpdatedAt = 1'700'000'000;
    object.Json = section.Json();
    cloud.Put(user, "vtlsave" + section.Name(), {.sequence = 1, .data = base::ToJson(object)});
  }
};
