/*
 * Keeps a set of event names in memory, regardless of case, and passes the bonus points of events
 * through to the saved wallet. The two are independent: adding or removing an event leaves the
 * points as they are.
 */
#include "game/kits/EventManager.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "base/Blank.h"
#include "base/Log.h"
#include "game/save/SaveData.h"
#include "game/save/WalletData.h"

namespace game {

// Holds lower-case names only. Every access must go through Lower, or a name such as "Race" would
// miss its entry "race".
static std::set<std::string> events;

static std::string Lower(std::string name) {
  // The letter is taken as unsigned because std::tolower is undefined for negative values, which a
  // plain char may have.
  std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
  return name;
}

void EventManager::AddEvent(const std::string& name) {
  if (base::IsBlank(name)) return base::LogWarning("[EventManager.AddEvent] missing event name");
  // The insertion itself tells whether the name is new; a duplicate changes nothing and is only
  // logged.
  if (!events.insert(Lower(name)).second) {
    base::LogWarning("[EventManager.AddEvent] event {} was already added", Lower(name));
  }
}
void EventManager::RemoveEvent(const std::string& name) {
  if (base::IsBlank(name)) return base::LogWarning("[EventManager.RemoveEvent] missing event name");
  if (events.erase(Lower(name)) == 0) base::LogWarning("[EventManager.RemoveEvent] missing event {}", Lower(name));
}
// Needs no check for blank names: AddEvent refuses them, so the answer is false.
bool EventManager::HasEvent(const std::string& name) { return events.contains(Lower(name)); }

int EventManager::HeldBonusPoints() { return SaveData::Wallet().EventHeldBonusPoints(); }
void EventManager::SetHeldBonusPoints(int points) { SaveData::Wallet().SetEventHeldBonusPoints(points); }
int EventManager::BonusPoints() { return SaveData::Wallet().EventBonusPoints(); }
void EventManager::SetBonusPoints(int points) { SaveData::Wallet().SetEventBonusPoints(points); }

}  // namespace game
