/*
 * Keeps the names of running events in one set shared by the whole program, and passes event
 * points through to the wallet section of the save. Names are put in lower case on the way in and
 * at each lookup, so both sides match.
 */
#include "spare/common/EventManager.h"

#include <set>

#include "base/Letters.h"
#include "base/Log.h"
#include "game/save/SaveData.h"
#include "game/save/sections/WalletData.h"

namespace game {

static std::set<std::string> events;

void EventManager::AddEvent(const std::string& name) {
  if (base::IsBlank(name)) return base::LogWarning("[EventManager.AddEvent] missing event name");
  // A repeated name leaves the set unchanged and only logs a warning, so one RemoveEvent undoes
  // several additions.
  if (!events.insert(base::ToLower(name)).second) {
    base::LogWarning("[EventManager.AddEvent] event {} was already added", base::ToLower(name));
  }
}
void EventManager::RemoveEvent(const std::string& name) {
  if (base::IsBlank(name)) return base::LogWarning("[EventManager.RemoveEvent] missing event name");
  if (events.erase(base::ToLower(name)) == 0)
    base::LogWarning("[EventManager.RemoveEvent] missing event {}", base::ToLower(name));
}
// Needs no check for blank names: AddEvent refuses them, so the answer is false.
bool EventManager::HasEvent(const std::string& name) { return events.contains(base::ToLower(name)); }

int EventManager::HeldBonusPoints() { return SaveData::Wallet().EventHeldBonusPoints(); }
void EventManager::SetHeldBonusPoints(int points) { SaveData::Wallet().SetEventHeldBonusPoints(points); }
int EventManager::BonusPoints() { return SaveData::Wallet().EventBonusPoints(); }
void EventManager::SetBonusPoints(int points) { SaveData::Wallet().SetEventBonusPoints(points); }

}  // namespace game
