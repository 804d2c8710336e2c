#include "game/common/save/ProgressChoice.h"

#include "base/Record.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/save/CloudSyncState.h"
#include "game/common/save/DevicePlayers.h"
#include "game/common/save/SaveData.h"
#include "game/common/save/WalletData.h"
#include "sdk/core/Uuid.h"

namespace game {
using engine::Preferences;

static constexpr const char* choiceKey = "VTL_ProgressChoice";

namespace {
struct Choice {
  // `given`: WhatIsHere at the time of the answer.
  std::string account = {}, login = {}, given = {}, replacedId = {}, newId = {};
  bool isDevice = false;
  bool IsOf(const std::string& otherAccount, const std::string& otherLogin) const {
    return account == otherAccount || (!login.empty() && login == otherLogin);
  }
  static const base::Record& Fields();
};
RECORD_FIELDS(Choice, account, login, given, replacedId, newId, isDevice)

bool isOfThisRun = false;

std::string WhatIsHere() {
  const WalletData& wallet = SaveData::Wallet();
  return base::Format("level {}, {} coins, {} gems", Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL),
                      wallet.Coins(), wallet.Gems());
}

Choice Stored() {
  Choice choice;
  base::FromJson(Preferences::GetText(choiceKey, "{}"), choice);
  return choice;
}
void Store(const Choice& choice) {
  isOfThisRun = true;
  Preferences::Set(choiceKey, base::ToJson(choice));
  Preferences::Save();
}
}  // namespace

void ProgressChoice::NoteAccount(const std::string& account, const std::string& login) {
  Store({.account = account, .login = login, .given = WhatIsHere()});
}
void ProgressChoice::NoteJoined(const std::string& account) { Store({.account = account, .isDevice = true}); }
void ProgressChoice::KeepDevice(const std::string& account, const std::string& replacedId) {
  CloudSyncState::NoteKept(account);
  DevicePlayers::Change([](DevicePlayer& player) {
    player.joinedAtLevel = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
  });
  Store({.account = account, .replacedId = replacedId, .newId = sdk::NewUuid(), .isDevice = true});
}
void ProgressChoice::Forget() { Preferences::Delete(choiceKey); }
void ProgressChoice::ResetStatics() { isOfThisRun = false; }

bool ProgressChoice::IsAccount(const std::string& account, const std::string& login) {
  const Choice choice = Stored();
  if (choice.isDevice || !Preferences::Has(choiceKey)) return false;
  if (isOfThisRun) return choice.account.empty() || choice.IsOf(account, login);
  return choice.IsOf(account, login) && choice.given == WhatIsHere();
}
bool ProgressChoice::WasAnswered(const std::string& account, const std::string& login) {
  return Preferences::Has(choiceKey) && Stored().IsOf(account, login);
}
bool ProgressChoice::IsJoined(const std::string& account) { return IsDevice(account) && Stored().newId.empty(); }
std::string ProgressChoice::NewProgressId(const std::string& account, const std::string& idThere) {
  const Choice choice = Stored();
  const bool isAsThen = idThere == choice.replacedId || idThere == choice.newId;
  return IsDevice(account) && isAsThen ? choice.newId : "";
}
bool ProgressChoice::IsDevice(const std::string& account) {
  const Choice choice = Stored();
  return choice.isDevice && choice.account == account;
}

}  // namespace game
