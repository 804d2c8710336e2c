#include "app/IslandPlayer.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <stdexcept>
#include <utility>

#include "app/Seen.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/island/VortelMaster.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/run/flow/SceneLoader.h"

namespace app {
using namespace engine;
using game::GSEvents;
using game::PlayerInfo;

namespace {
PlayerInfo& Info() { return PlayerInfo::Instance(); }

// What is checked: cash, energy, stars and shields.
using Purse = std::array<int, 4>;
constexpr std::array kinds = {"CASH", "ENERGY", "STAR", "SHIELD"};
enum { Cash, Energy, Stars, Shields };

std::array<game::Resource*, 4> Resources() {
  return {&Info().cashResource, &Info().energyResource, &Info().starResource, &Info().shieldResource};
}
Purse Owned() {
  Purse purse{};
  std::ranges::transform(Resources(), purse.begin(), [](const game::Resource* resource) { return resource->amount; });
  return purse;
}
std::string ToText(const Purse& purse) {
  return base::Format("{} cash, {} energy, {} stars, {} shields", purse[0], purse[1], purse[2], purse[3]);
}

// Adds up everything that the game shows the player as won or paid.
class Ledger : public base::Referable {
 public:
  int rounds = 0;

  explicit Ledger(const DrivenGame& game) : game_(game) {
    GSEvents::Tower().Sent.Add(this, &Ledger::Note);
    Info().timelineRaidInfo.OnChange.Add(this, &Ledger::NoteRaid);
    Info().energyResource.OnChange.Add(this, &Ledger::NoteEnergy);
  }

  bool IsRight() const {
    const auto isShown = [](const game::Resource* resource) { return resource->visibleAmount == resource->amount; };
    const double hours = game_.date.SecondsSince(start_) / 60 / Info().energyTime;
    return Owned() == expected_ && std::ranges::all_of(Resources(), isShown) &&
           ofTime_ <= (hours + 1) * Info().energyFillAmount;
  }
  std::string Describe() const {
    Purse shown{};
    std::ranges::transform(Resources(), shown.begin(), &game::Resource::visibleAmount);
    return ToText(Owned()) + " instead of " + ToText(expected_) + ", and the screen shows " + ToText(shown);
  }

  std::string LatestCommands() const {
    std::string text;
    for (const std::string& command : latest_) text += "  " + command + "\n";
    return text;
  }

  // ---- what a restart of the game must keep: the state at the latest lesson; after the lessons, everything ----
  Purse WhatStays() {
    NoteLesson();
    return lesson_.empty() || lesson_ == "DONE" ? Owned() : atLesson_;
  }
  static void Keep(const Purse& purse) {
    for (std::size_t i = 0; i < kinds.size(); ++i) Preferences::Set(Key(i), purse[i]);
  }
  // Runs only once in each process; later the player has won more.
  static void ExpectWhatWasKept() {
    static bool isChecked = false;
    if (std::exchange(isChecked, true)) return;
    Purse kept{};
    for (std::size_t i = 0; i < kinds.size(); ++i) kept[i] = Preferences::GetInt(Key(i), -1);
    if (kept[0] < 0 || kept == Owned()) return;
    throw std::runtime_error(ToText(Owned()) + " after the restart instead of " + ToText(kept));
  }

 private:
  static std::string Key(std::size_t kind) { return std::string("ledger") + kinds[kind]; }

  void Note(const std::string& channel, const std::string& action, const std::string& parameter) {
    if (channel != "SOUND" && action != "SHOP") latest_.push_back(channel + " " + action + " " + parameter);
    if (latest_.size() > 30) latest_.pop_front();
    NoteLesson();
    const std::vector<std::string> fields = GSEvents::Fields(parameter);
    if (action == "ADD") isPaid_ = fields[0] == "ENERGY";
    if (action == "COLLECT_ITEM") {
      const auto kind = std::ranges::find(kinds, fields[0]);
      if (kind != kinds.end()) expected_[static_cast<std::size_t>(kind - kinds.begin())] += std::stoi(fields.at(1));
    } else if (channel == "CORE" && parameter == "ingame") {
      expected_[Energy] -= Info().betMultiplier.GetActualMultiplier();
      ++rounds;
    } else if (action == "BUILD") {
      const int price = PriceOf(std::stoi(parameter));
      if (price <= Info().cashResource.amount) expected_[Cash] -= price;
    } else if (channel == "TUTORIAL" && action == "PLAY") {
      atLesson_ = Owned();
    }
  }

  // One lesson may follow another without a command.
  void NoteLesson() {
    if (std::exchange(lesson_, Info().attackTutorial) != Info().attackTutorial) atLesson_ = Owned();
  }

  // Energy that the player has not won was refilled with time.
  void NoteEnergy(int energy) {
    const int gained = energy - std::exchange(energy_, energy);
    if (std::exchange(isPaid_, false) || gained < 0) return;
    expected_[Energy] += gained;
    ofTime_ += gained;
  }

  void NoteRaid() {
    const auto& raids = Info().timelineRaidInfo.timeLineRaidData;
    using enum game::TimelineRaidData::RaidType;
    if (raids.size() > raids_ && raids.back().raidType == STEAL_RECEIVED) expected_[Cash] -= raids.back().amount;
    if (raids.size() > raids_ && raids.back().raidType == RECEIVED_BLOCKED) --expected_[Shields];
    raids_ = raids.size();
  }

  static int PriceOf(int building) {
    const int island = Info().currentTowerLevel,
              damage = Info().damageBuildingPlayerInfo.GetBuildingDamage(island, building);
    const auto place = static_cast<std::size_t>(building);
    const int level = Info().currentTowerSegmentLevels.at(place);
    const std::vector<int>& costs = game::Economy::Current().SegmentsOf(island).at(place).costs;
    if (damage > 0) return game::RaidData::Current().GetRepairCost(level, damage, costs);
    return level < static_cast<int>(costs.size()) ? costs[static_cast<std::size_t>(level)] : 0;
  }

  const DrivenGame& game_;
  base::Date start_ = game_.date;
  int ofTime_ = 0, energy_ = Info().energyResource.amount;
  bool isPaid_ = false;
  std::size_t raids_ = Info().timelineRaidInfo.timeLineRaidData.size();
  std::deque<std::string> latest_;
  std::string lesson_ = Info().attackTutorial;
  Purse expected_ = Owned(), atLesson_ = expected_;
};

// How likely the player taps a control of this name; 1 if it is not listed.
double WishFor(const std::string& name) {
  static const std::map<std::string, double> wishes = {
      {"Play", 12},    {"Target", 20},   {"Safe", 8},         {"Cover", 8},   {"Build", 12},
      {"Collect", 20}, {"Close", 10},    {"Watch", 3},        {"Base", 4},    {"Shop", 0.3},
      {"Map", 0.2},    {"Bet", 1},       {"Auto", 0.3},       {"Earn", 0.3},  {"Settings", 0.1},
      {"History", 1},  {"Price", 0.001}, {"CloseAdvert", 20}, {"Revenge", 5}, {"Go", 10}};
  const auto wish = wishes.find(name);
  return wish == wishes.end() ? 1 : wish->second;
}

void TapSomething(DrivenGame& game, base::Random& random, bool mayLeave) {
  std::vector<Interface::Seen> seen = Interface::WhatIsSeen();
  std::erase_if(seen,
                [=](const Interface::Seen& thing) { return !thing.takesTaps || (thing.name == "Map" && !mayLeave); });
  double sum = 0;
  for (const Interface::Seen& thing : seen) sum += WishFor(thing.name);
  double drawn = random.Between(0.0f, 1.0f) * sum;
  for (const Interface::Seen& thing : seen) {
    drawn -= WishFor(thing.name);
    if (drawn <= 0) return game.Tap(MiddleOf(thing));
  }
}

void GoToTheIsland(DrivenGame& game) {
  for (const char* name : {"CloseAdvert", "Close", "No thanks", "Again", "BASE"}) {
    const auto seen = FindSeen(name);
    if (seen && seen->takesTaps) return game.Tap(MiddleOf(*seen));
  }
}
}  // namespace

void PlayRounds(DrivenGame& game, int count) {
  constexpr double longestIdle = 180, untilPaid = 15;
  base::Random random(game.seed);
  while (!First<game::SceneLoader>()) game.RunFrame();
  Ledger::ExpectWhatWasKept();
  Info().GetRemainingTime();  // adds the energy that is due after a long absence
  Ledger ledger(game);
  base::Date lastRound = game.date;
  for (int known = 0, last = 0; ledger.rounds < count;) {
    const auto run = First<game::VortelMasterCore>();
    const auto master = First<game::VortelMaster>();
    if (!run) {
      GoToTheIsland(game);
    } else if (run->IsRunning()) {
      const bool isClumsy = ledger.rounds % 5 == 0;
      Autoplay::isOn = random.Below(isClumsy ? 2 : 20) != 0;
      if (random.Below(40) == 0) TapSomething(game, random, false);
    } else if (master->currentSubMenu == "lobby" && ledger.rounds != known && !FindSeen("Close")) {
      // Counters do not move behind a popup that a late tap has opened.
      for (const base::Date start = game.date; !ledger.IsRight() && !FindSeen("Close"); game.RunFrame()) {
        if (game.date.SecondsSince(start) > untilPaid)
          throw std::runtime_error("the player has " + ledger.Describe() + " after these commands:\n" +
                                   ledger.LatestCommands());
      }
      if (ledger.IsRight()) known = ledger.rounds;
    } else {
      // stays until all rewards have arrived, since the map would not show them
      TapSomething(game, random, ledger.IsRight());
    }
    game.RunFrames(random.Between(0.1f, 0.6f));
    const bool isTired = Info().energyResource.amount == 0 && random.Below(20) == 0;
    if (isTired) game.Leave(4 * 3600);
    if (isTired || std::exchange(last, ledger.rounds) != ledger.rounds) lastRound = game.date;
    if (game.date.SecondsSince(lastRound) > longestIdle && Info().energyResource.amount > 0) {
      throw std::runtime_error("no new round has begun after these commands:\n" + ledger.LatestCommands());
    }
  }
  Autoplay::isOn = false;
  // repeats, since storing the values may change them
  for (Purse kept{-1}; kept != ledger.WhatStays(); game.RunFrame()) {
    Ledger::Keep(kept = ledger.WhatStays());
  }
}

void LeaveTheIsland(DrivenGame& game, double seconds) {
  base::Random random(game.seed);
  const base::Date start = game.date;
  while (const auto run = First<game::VortelMasterCore>()) {
    if (game.date.SecondsSince(start) > seconds)
      throw std::runtime_error("the driven run found no way from the island back to the map");
    Autoplay::isOn = run->IsRunning();
    const auto close = FindSeen("Close"), map = FindSeen("Map");
    if (close) {
      game.Tap(MiddleOf(*close));
    } else if (!run->IsRunning() && map && random.Below(2) == 0) {
      game.Tap(MiddleOf(*map));
    } else if (!run->IsRunning()) {
      TapSomething(game, random, true);
    }
    game.RunFrames(0.4);
  }
  Autoplay::isOn = false;
}

}  // namespace app
