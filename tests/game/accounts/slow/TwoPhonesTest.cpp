// Plays random games with two whole phones of one player. Only one phone at a time uses this process.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <random>
#include <set>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/common/Game.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/WalletData.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/storage/StorageSignals.h"
#include "tests/base/support/FakeTime.h"
#include "tests/game/accounts/StoredSections.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

namespace game {
namespace {
using Services = sdk::MorvikTevlaServices;

// The preferences of a phone while the other phone uses the process.
class KeptPreferences {
 public:
  void Take() {
    numbers_.clear();
    texts_.clear();
    for (const std::string& key : Preferences::Keys()) {
      const int number = Preferences::GetInt(key, -1);
      if (number == Preferences::GetInt(key, -2)) {
        numbers_[key] = number;
      } else {
        texts_[key] = Preferences::GetText(key);
      }
    }
  }
  void PutBack() const {
    Preferences::DeleteAll();
    for (const auto& [key, number] : numbers_) Preferences::Set(key, number);
    for (const auto& [key, text] : texts_) Preferences::Set(key, text);
  }

 private:
  std::map<std::string, int> numbers_;
  std::map<std::string, std::string> texts_;
};

class TwoPhones {
 public:
  explicit TwoPhones(unsigned seed) : dice_(seed) {
    Scenes().Add("Preload", [this](Scene&) -> Routine {
      isBeginningAnew_ = true;
      co_return;
    });
    Preferences::DeleteAll();
    Start();
    for (int i = 0; i < 2; ++i) {  // each phone begins with the progress of the other
      Earn(2000);
      Run(30);
      TakeTheOther();
      Run(30);
    }
  }
  ~TwoPhones() {
    for (const Phone& phone : phones_) std::filesystem::remove_all(phone.BackupFolder());
    Loop::Quit();
    Services::Clear();
    Preferences::DeleteAll();
    SaveData::ResetStatics();
  }

  // Returns what is wrong in the end, or an empty text.
  std::string Play(int steps) {
    for (int i = 0; i < steps; ++i) {
      while (PendingLocalReset::IsPending()) Run(0.1);  // the player sees that the game restarts
      if (std::string fault = Step(); !fault.empty()) return fault;
    }
    CalmDown();
    for (int i = 0; i < 4; ++i) {
      Run(70);
      TakeTheOther();
    }
    std::string faults;
    for (int i = 0; i < 2; ++i) {
      Run(70);
      faults += Missing();
      TakeTheOther();
    }
    return faults;
  }

 private:
  struct Phone {
    StorageDevice device;
    std::string name;
    KeptPreferences preferences = {}, backup = {};
    std::string BackupFolder() const { return std::filesystem::path(device.folder).parent_path() / (name + ".backup"); }
  };
  int Roll(int sides) { return static_cast<int>(dice_() % static_cast<unsigned>(sides)); }

  // Starts the program. If it was running, it is killed.
  void Start() {
    StorageDevice& device = phone_->device;
    device.Restart();
    Services::Clear();
    Services::Add<server::INakamaApiService>(device.player);
    Services::Add<server::IStorageService>(device.storage);
    Services::Add<sdk::IIdentityService>(std::make_shared<TestIdentity>(phone_->name));
    SaveData::ResetStatics();
    SaveData::Load();
    CloudSaveSync::AutoStart();
    CloudSaveSync::Start(device.player);
    SignIn("7", true);
  }
  void SignIn(const std::string& user, bool isLinked) {
    StorageDevice& device = phone_->device;
    device.player->isLinked = isLinked;
    time_.Finish(device.player->SignIn(user));
    time_.WaitFor(base::Settled(device->InvalidatePreviousUserDataAsync({})));
    sdk::Forget(base::Settled(device->EnsureSyncedAsync({})));
  }
  void TakeTheOther() {
    phone_->preferences.Take();
    phone_->device.Restart();
    phone_ = phone_ == phones_ ? phones_ + 1 : phones_;
    phone_->preferences.PutBack();
    Start();
  }
  void Run(double seconds) {
    for (double end = seconds; end > 0; end -= 0.1) {
      time_.Pass(0.1);
      Loop::RunFrame(0.1);
      if (!std::exchange(isBeginningAnew_, false)) continue;
      PendingLocalReset::ApplyIfPending();
      SaveData::EnsureLoaded();
    }
  }
  void CalmDown() {
    server_->CalmDown();
    for (const Phone& phone : phones_) phone.device.RepairDisk();
  }
  void Earn(int coins) {
    CurrencyManager::AddCurrency(coins);
    coins_ += coins;
  }

  std::string Step() {
    switch (Roll(18)) {
      case 0:
        TakeTheOther();
        break;
      case 1:
        Start();
        break;
      case 2:
      case 3:
        Spoil();
        break;
      case 4:
        CalmDown();
        break;
      case 5: {
        const std::filesystem::path section = phone_->device.FileOf(Roll(2) ? "vtlsavewallet" : "vtlsaveprogress");
        phone_->device.RefuseWrites({section.filename(), Roll(2) ? ".indoubt" : ".owner"});
        break;
      }
      case 6:
        World::Pause(true);
        time_.Pass(Roll(30));
        World::Pause(false);
        break;
      case 7:
        Preferences::Set(SkinsData::UnlockedKey(*skins_.insert(Roll(60)).first), 1);
        Run(0.1);
        break;
      case 8:
        level_ = std::max(level_, Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) + 1);
        Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level_);
        Run(0.1);
        break;
      case 9:
        return LeaveAndComeBack();
      case 10:
        std::filesystem::exists(phone_->BackupFolder()) ? ComeBackFromBackup() : BackUp();
        break;
      case 11:
        SaveAndStay();
        break;
      case 12:
        BeLedAway();
        break;
      default:
        Earn(Roll(60) - 25);
        Run(0.1 + Roll(20));
    }
    return "";
  }
  void Spoil() {
    const char* calls[] = {StandInStorage::put, StandInStorage::get, StandInStorage::synchronize,
                           StandInStorage::complete};
    const ::Fault faults[] = {::Fault::Cut(),    ::Fault::Late(0.1), ::Fault::Slow(2),
                              ::Fault::Slow(60), ::Fault::Twice(),   ::Fault::Refuse(server::StatusCode::Unavailable)};
    const char* call = calls[Roll(4)];
    server_->Next(call, faults[Roll(6)], 1 + Roll(4));
  }

  void SaveAll() {
    CalmDown();
    Run(140);  // earlier calls may be answered late
    while (PendingLocalReset::IsPending()) Run(0.1);
  }
  void BackUp() {
    SaveAll();
    phone_->backup.Take();
    std::filesystem::copy(phone_->device.folder, phone_->BackupFolder(), std::filesystem::copy_options::recursive);
  }
  // The phone is set up from the backup. What the player has done since then is on the server.
  void ComeBackFromBackup() {
    SaveAll();
    phone_->backup.PutBack();
    std::filesystem::remove_all(phone_->device.folder);
    std::filesystem::rename(phone_->BackupFolder(), phone_->device.folder);
    Start();
    Run(70);
  }

  // The player begins a sign-out, and does not wait for its end.
  void SaveAndStay() {
    Earn(Roll(60) - 25);
    sdk::Forget(CloudSaveSync::PushAllAsync());
    Run(0.1 * Roll(10));
    if (Roll(2)) Start();
  }
  // For a while the server takes the player for a guest, whatever is under way.
  void BeLedAway() {
    Earn(Roll(60) - 25);
    CloudSaveSync::Tick(true);
    Run(0.1 * Roll(8));
    SignIn("guest", false);
    Run(0.1 * Roll(30));
    while (PendingLocalReset::IsPending()) Run(0.1);
    Earn(Roll(60) - 25);
    Run(Roll(30));
    SignIn("7", true);
    Run(0.1 * Roll(100));
  }

  // The player signs out once everything is saved, and later signs in again. In between, the player plays on without
  // the account, or another player plays with another account.
  std::string LeaveAndComeBack() {
    if (Roll(2)) {
      CalmDown();
      Run(30);
    }
    if (!CloudSaveSync::IsRestored()) return "";
    const auto pushing = CloudSaveSync::PushAllAsync();
    for (int i = 0; i < 300 && !pushing.HasEnded(); ++i) Run(0.1);
    if (!pushing.HasEnded()) return "the upload before the sign-out does not end";
    if (!pushing.Result()) return "";
    SignOut();
    const bool playsOn = Roll(2);
    SignIn(playsOn ? "guest" : "8", !playsOn);
    if (!playsOn) CloudSaveSync::OnAccountLinked(true);
    Run(Roll(40));
    // Until the other player's progress has arrived, new coins still belong to the first player. After several faults
    // of the server in a row, that takes up to seven minutes.
    for (int i = 0; i < 9000 && !playsOn && !CloudSaveSync::IsRestored(); ++i) Run(0.1);
    if (!playsOn && !CloudSaveSync::IsRestored()) return "the other player's progress does not arrive";
    while (PendingLocalReset::IsPending()) Run(0.1);
    if (playsOn) {
      Earn(1000000);
    } else {
      CurrencyManager::AddCurrency(1000000);
    }
    Run(Roll(40));
    SignOut();
    CalmDown();
    if (playsOn)
      CurrentPlayer::Choose(game::ProgressPlan::Merge,
                            "7");  // AccountMergePrompt does this: both have states of one progress
    SignIn("7", true);
    CloudSaveSync::OnAccountLinked(true);
    for (int i = 0; i < 2000 && !CloudSaveSync::IsRestored(); ++i) Run(0.1);
    return CloudSaveSync::IsRestored() ? "" : "the progress does not come back after the next sign-in";
  }
  void SignOut() {
    time_.WaitFor(base::Settled(phone_->device->ShutdownAsync(true)));
    server::StorageClearedSignal::Cleared().Raise(server::StorageClearReason::LogoutEnded);
    CloudSaveSync::OnSignedOut();
  }

  std::string Missing() const {
    std::string all;
    const int coins = CurrencyManager::GetCurrency(),
              level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
    if (coins != coins_) all += base::Format("{}: {} coins instead of {}\n", phone_->name, coins, coins_);
    if (level != level_) all += base::Format("{}: level {} instead of {}\n", phone_->name, level, level_);
    for (const int skin : skins_) {
      if (Preferences::GetInt(SkinsData::UnlockedKey(skin)) != 1)
        all += base::Format("{}: ball {} is missing\n", phone_->name, skin);
    }
    return all;
  }

  const base::LogCapture log_;
  FakeTime time_;
  const ConfigOverride<VTL_CloudSaveConfig> enabled_{{.enabled = true}};
  const std::shared_ptr<StandInServer> server_ = std::make_shared<StandInServer>();
  StandInStorage cloud_{server_};
  Phone phones_[2] = {{StorageDevice(server_, "phone", nullptr, StoredSections()), "phone"},
                      {StorageDevice(server_, "tablet", nullptr, StoredSections()), "tablet"}};
  Phone* phone_ = phones_;
  std::mt19937 dice_;
  bool isBeginningAnew_ = false;
  int coins_ = WalletData::DefaultCoins, level_ = 0;  // what the player must have in the end
  std::set<int> skins_;
};

// With PHONES_SEED=12 in the environment, only game 12 is played.
TEST(TwoPhones, RandomGamesNeitherLoseNorDoubleProgress) {
  const char* only = std::getenv("PHONES_SEED");
  const unsigned first = only ? static_cast<unsigned>(std::atoi(only)) : 1, games = only ? 1 : 40;
  for (unsigned seed = first; seed < first + games; ++seed) {
    EXPECT_EQ(TwoPhones(seed).Play(60), "") << "seed " << seed;
  }
}
}  // namespace
}  // namespace game
