#include "game/save/players/EarlierOwners.h"

#include <set>
#include <string>

#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/save/SaveData.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
using engine::Preferences;

static constexpr const char *ownerKey = "VTL_CloudOwner", *guestKey = "VTL_CloudReplaceFor",
                            *chosenKey = "VTL_CloudChosen", *resetKey = "VTL_PendingLocalReset",
                            *formerKey = "VTL_PendingLocalResetFormerOwner";
static const std::string of = " of ";  // "VM_PLAYER of 7" is a preference that the player with account 7 has left here

static std::set<std::string> KeysOfSections() {
  std::set<std::string> keys = {SaveData::MigrationVersionKey};
  for (const auto& section : SaveData::All()) {
    for (const std::string& key : section->PlayerPrefsKeys()) keys.insert({key, key + PlayerPrefsLong::Suffix});
  }
  SaveData::Unload();
  return keys;
}

// Finishes a change of player during which the earlier release was ended. The sections of the save are the new player's
// already, everything else still belongs to the former player. Returns the new player's account.
static std::string FinishChange(const std::string& owner) {
  const std::string former = Preferences::GetText(formerKey), chosen = Preferences::GetText(chosenKey);
  const std::set<std::string> sections = KeysOfSections();
  for (const std::string& key : Preferences::Keys()) {
    const bool isKept = DevicePlayers::IsOfDevice(key) || sections.contains(key) || key.starts_with("VTL_Cloud");
    if (isKept || key.find(of) != std::string::npos) continue;
    former.empty() ? Preferences::Delete(key) : Preferences::Rename(key, key + of + former);
  }
  constexpr int bringsSections = 2;
  Preferences::Set(resetKey, bringsSections);
  if (owner != former) return owner;
  return chosen == "1" ? "" : chosen;
}

namespace {
struct Marks {
  bool isGuest = false, isFromGuest = false, wasGuest = false, isSignedOut = false;
  static const base::Record& Fields();
};
RECORD_FIELDS(Marks, isGuest, isFromGuest, wasGuest, isSignedOut)
}  // namespace

void EarlierOwners::ReadMarks(const std::string& json, const std::string& place, DevicePlayer& player) {
  if (json.find("\"choice\"") == std::string::npos) {
    const std::string choice = Preferences::GetText(place + "VTL_ProgressChoice");
    base::FromJson(choice.empty() ? "{}" : choice, player.choice);
    const bool isDevice = choice.find("\"isDevice\":true") != std::string::npos;
    if (!choice.empty()) {
      player.choice.plan = !isDevice                     ? ProgressPlan::Replace
                           : player.choice.newId.empty() ? ProgressPlan::Merge
                                                         : ProgressPlan::Keep;
    }
  }
  if (json.find("isGuest") == std::string::npos) return;
  using enum DevicePlayer::SignIn;
  using Origin = DevicePlayer::Origin;
  constexpr int never = 1, tried = 2;
  const int signIn = Preferences::GetInt(place + "VTL_SignIn");
  Marks marks;
  base::FromJson(json, marks);
  player.signIn = marks.isGuest ? Guest : player.account.empty() ? Unknown : marks.isSignedOut ? SignedOut : SignedIn;
  player.hasTriedToSignIn = signIn == tried || (marks.isGuest && signIn != never);
  player.origin = marks.isFromGuest ? Origin::DoubtfulGuest : marks.wasGuest ? Origin::Guest : Origin::Own;
}

void EarlierOwners::TakeOver() {
  if (DevicePlayers::IsKnown()) return;
  std::string owner = Preferences::GetText(ownerKey);
  const bool isGuest = owner.empty() && Preferences::Has(guestKey);
  constexpr int changesPlayer = 3;
  if (Preferences::GetInt(resetKey) == changesPlayer) owner = FinishChange(owner);
  for (const std::string& key : Preferences::Keys()) {
    const std::size_t end = key.rfind(of);
    if (end == std::string::npos || DevicePlayers::IsOfDevice(key)) continue;
    const std::string account = key.substr(end + of.size()), own = key.substr(0, end);
    Preferences::Rename(key, account == owner ? own : DevicePlayers::KeyOfWaiting(account, own));
  }
  for (const char* key : {ownerKey, guestKey, chosenKey, formerKey}) Preferences::Delete(key);
  DevicePlayer player{.number = DevicePlayers::LatestNumber(), .account = owner};
  DevicePlayers::SetCurrent(player);
  if (isGuest) CurrentPlayer::NoteOtherAccount();
}

}  // namespace game
