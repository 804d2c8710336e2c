#include "game/world/rivals/WorldV3SimulationController.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "base/Time.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/parts/analytics/Analytics.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rules/WorldV3BoundsModel.h"
#include "game/world/rules/WorldV3ContinentSegmentationController.h"
#include "game/world/rules/WorldV3EconomyController.h"
#include "game/world/rules/WorldV3PersistenceController.h"
#include "game/world/rules/WorldV3SaveFile.h"

namespace game {

namespace {
constexpr const char* stateKey = "WorldV3State";
constexpr int mostShields = WorldV3PlayerModel::mostShields;

float DistanceSquared(Vec2 a, Vec2 b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

template <class T>
void Shuffle(T begin, T end) {
  for (auto i = end - begin; i > 1; --i) {
    std::swap(begin[i - 1], begin[Random::Shared().Below(static_cast<int>(i))]);
  }
}

const WorldV3CountryModel* CountryOf(const WorldV3CountryUpgradeModel& record) { return record.country; }
}  // namespace

// ---- creating the world ----

// Keeps an unreadable text aside, and begins a new world.
void WorldV3SimulationController::Load() {
  isLoaded_ = true;
  const std::string json = WorldV3SaveFile::Get(stateKey);
  LogInfo("[WorldV3SimulationController] Load: {}", json.empty() ? ToJson(state_) : json);
  if (isCreated_ || json.empty()) return;
  WorldV3StateModel stored;
  if (!FromJson(json, stored)) {
    LogError("the stored world map cannot be read; a new world map is created");
    WorldV3SaveFile::Set("WorldV3State damaged", IsJsonObject(json) ? json : JsonOf(json));
    return;
  }
  state_ = std::move(stored);
  state_.localPlayer.isLocalPlayer = true;
  std::set<const WorldV3CountryModel*> taken;  // ensures a single owner for each country
  const auto players = AllPlayers();
  // Reversed, so that the player keeps a country that rivals own, too.
  for (WorldV3PlayerModel* player : std::views::reverse(players)) {
    player->DropLostCountries();
    player->shields = std::clamp(player->shields, 0, mostShields);
    std::erase_if(player->countries,
                  [&taken](const WorldV3CountryRef& country) { return !taken.insert(country.model).second; });
  }
  for (auto* entries : {&state_.attackLogPendingEntries, &state_.attackLogHistoryEntries}) {
    for (WorldV3AttackLogEntryModel& entry : *entries) entry.player.DropLostCountries();
  }
  std::erase_if(state_.countryUpgradeStates, [](const WorldV3CountryUpgradeModel& one) { return !one.country.model; });
  for (WorldV3CountryUpgradeModel& one : state_.countryUpgradeStates) {
    one.upgradeLevel = std::clamp(one.upgradeLevel, 0, WorldV3EconomyController::maxCountryUpgradeCount - 1);
  }
  ServiceLocator::CompletedCountriesCount = static_cast<int>(state_.countryUpgradeStates.size());
  std::set<std::string> open;
  std::erase_if(state_.unlockedContinents, [&open](const std::string& id) {
    return WorldV3Atlas::FindContinent(id) == nullptr || !open.insert(id).second;
  });
  isCreated_ = true;
  RunCreatedCallbacks();
}

void WorldV3SimulationController::Create(const WorldV3CountryModel& playerStartCountry) {
  if (!isLoaded_) Load();
  if (isCreated_) return;
  state_ = {};
  state_.localPlayer.isLocalPlayer = true;
  SpawnOpponents(Config<WorldV3Config>().opponentStartCount, playerStartCountry);
  isCreated_ = true;
  Save();
  RunCreatedCallbacks();
}

Subscription WorldV3SimulationController::SubscribeOnCreated(int priority, const std::function<void()>& callback) {
  const Subscription subscription{++subscriptions_};
  createdCallbacks_.emplace(priority, CreatedCallback{subscription, callback});
  if (isCreated_) callback();
  return subscription;
}
void WorldV3SimulationController::UnsubscribeOnCreated(Subscription subscription) {
  std::erase_if(createdCallbacks_,
                [=](const auto& one) { return one.second.subscription.number == subscription.number; });
}
void WorldV3SimulationController::RunCreatedCallbacks() {
  const auto callbacks = createdCallbacks_;  // a copy, since callbacks may unsubscribe
  for (const auto& [priority, callback] : callbacks) {
    try {
      callback.call();
    } catch (...) {
      LogException("[WorldV3SimulationController] a callback for the created world threw");
    }
  }
}

void WorldV3SimulationController::DropChanges() {
  if (const auto world = Instance()) world->isChanged_ = false;
}
void WorldV3SimulationController::DeleteStored() {
  DropChanges();
  WorldV3SaveFile::Delete(stateKey);
}
void WorldV3SimulationController::SetStored(const WorldV3StateModel& state) {
  DropChanges();
  WorldV3SaveFile::Set(stateKey, ToJson(state));
}
void WorldV3SimulationController::Restore(const WorldV3StateModel& state) {
  SetStored(state);
  isCreated_ = false;
  Load();
}

void WorldV3SimulationController::Save() {
  isChanged_ = true;
  if (!IsAwake()) Store();
}
void WorldV3SimulationController::Store() {
  if (!std::exchange(isChanged_, false) || !isCreated_) return;
  const std::string json = ToJson(state_);
  if (WorldV3SaveFile::Set(stateKey, json)) LogInfo("[WorldV3SimulationController] Save: {}", json);
}
void WorldV3SimulationController::OnPause(bool paused) {
  Store();
  if (paused) WorldV3SaveFile::CopyToFiles();
}

// ---- adding rivals ----

void WorldV3SimulationController::SpawnOpponents(int amount, const WorldV3CountryModel& playerStart) {
  if (!Config<WorldV3Config>().isOpponentEnabled) return;
  for (const WorldV3CountryModel* country : DrawStartCountries(amount, playerStart)) {
    state_.attackPools.push_back({{CreateOpponent()}});
    SetCountryOwner(*country, &state_.attackPools.back().players.back());
  }
}

// Returns a picture that the fewest current rivals have.
static std::string FaceForNewcomer(const std::vector<WorldV3PlayerModel*>& rivals) {
  const auto pictures = WorldV3PlayerProfilePictureController::Instance();
  const auto faces = pictures ? pictures->GetRandomOpponentProfilePictures() : std::vector<std::string>();
  const auto countBearers = [&rivals](const std::string& face) {
    return std::ranges::count_if(rivals, [&face](const WorldV3PlayerModel* rival) {
      return rival->profilePicture == face && !rival->countries.empty();
    });
  };
  return faces.empty() ? "" : *std::ranges::min_element(faces, {}, countBearers);
}

WorldV3PlayerModel WorldV3SimulationController::CreateOpponent() {
  WorldV3PlayerModel rival;
  rival.id = ++state_.playerIdCounter;
  const auto isKnown = [&](const WorldV3PlayerModel* other) { return other->playerName == rival.playerName; };
  for (int attempt = 0; attempt < 10; ++attempt) {
    rival.playerName = nicknames.GetRandomString(1, -1);
    if (std::ranges::none_of(AllOpponents(), isKnown)) break;
  }
  rival.profilePicture = FaceForNewcomer(AllOpponents());
  return rival;
}

struct WorldV3SimulationController::Region {
  const IContinent* place;
  int number;  // order in the scene
  float distance = 0;
  WorldV3Countries countries = {};  // the nearest first; taken from the end
};

// Each country belongs to the first matching region. Leaves out the region where the player begins.
std::vector<WorldV3SimulationController::Region> WorldV3SimulationController::SpawnRegions(
    const WorldV3CountryModel& playerStart) const {
  std::vector<Region> regions;
  const auto add = [&regions](const IContinent& place) {
    regions.push_back({&place, static_cast<int>(regions.size())});
  };
  const bool hasBounds = !regionBounds.empty() && !WorldV3ContinentSegmentationController::IsActive();
  if (hasBounds) {
    for (const Ref<WorldV3BoundsModel>& region : regionBounds) {
      if (region) add(*region);
    }
  } else {
    for (const WorldV3ContinentModel* continent : WorldV3Atlas::Continents()) add(*continent);
  }
  const auto regionOf = [&](const WorldV3CountryModel& country) {
    return std::ranges::find_if(regions, [&](const Region& region) {
      return hasBounds ? region.place->Contains(country.position) : region.place == country.Continent;
    });
  };
  const WorldV3CountryModel* const filling = WorldV3PersistenceController().CurrentCountry();
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    const bool isFree = !LocalPlayer().Owns(country) && country != filling;  // the world may already be running
    const auto region = regionOf(*country);
    if (isFree && region != regions.end()) region->countries.push_back(country);
  }
  if (const auto home = regionOf(playerStart); home != regions.end()) regions.erase(home);
  return regions;
}

// Takes one country from each region in turn, the nearest region first, and in it the farthest country.
WorldV3Countries WorldV3SimulationController::DrawStartCountries(int amount,
                                                                 const WorldV3CountryModel& playerStart) const {
  const Vec2 start = playerStart.position;
  const auto distance = [start](Vec2 place) { return WayOnGlobe(place, start).Length(); };
  std::vector<Region> regions = SpawnRegions(playerStart);
  std::erase_if(regions, [](const Region& region) { return region.countries.empty(); });
  for (Region& region : regions) {
    region.distance = distance(region.place->Nearest(start));
    std::ranges::sort(region.countries, {}, [&](const auto* country) { return distance(country->position); });
  }
  std::ranges::sort(regions, {}, [](const Region& region) { return std::pair(region.distance, region.number); });
  WorldV3Countries drawn;
  constexpr int attempts = 4;
  for (int i = 0; i < attempts * amount && static_cast<int>(drawn.size()) < amount && !regions.empty(); ++i) {
    WorldV3Countries& countries = regions[static_cast<std::size_t>(i) % regions.size()].countries;
    if (countries.empty()) continue;
    drawn.push_back(countries.back());
    countries.pop_back();
  }
  return drawn;
}

// ---- players and countries ----

std::vector<WorldV3PlayerModel*> WorldV3SimulationController::AllOpponents() {
  std::vector<WorldV3PlayerModel*> all;
  for (WorldV3AttackPoolModel& pool : state_.attackPools) {
    for (WorldV3PlayerModel& player : pool.players) all.push_back(&player);
  }
  return all;
}
std::vector<WorldV3PlayerModel*> WorldV3SimulationController::AllPlayers() {
  std::vector<WorldV3PlayerModel*> all = AllOpponents();
  all.push_back(&state_.localPlayer);
  return all;
}
WorldV3PlayerModel* WorldV3SimulationController::GetCountryOwner(const WorldV3CountryModel& country) {
  // Does not use AllPlayers, which builds a list: the map calls this function in each frame.
  for (WorldV3AttackPoolModel& pool : state_.attackPools) {
    for (WorldV3PlayerModel& player : pool.players) {
      if (player.Owns(&country)) return &player;
    }
  }
  return state_.localPlayer.Owns(&country) ? &state_.localPlayer : nullptr;
}

WorldV3CountryUpgradeModel& WorldV3SimulationController::GetCountryUpgradeState(const WorldV3CountryModel& country) {
  const auto find = [&] { return std::ranges::find(state_.countryUpgradeStates, &country, CountryOf); };
  if (const auto known = find(); known != state_.countryUpgradeStates.end()) return *known;
  LogError(
      "[WorldV3SimulationController] No Country Upgrade State found for {}; this should not happen, but currently will "
      "not cause an issue",
      country.name);
  return *TryCreateUpgradeStateForCountry(country);
}
WorldV3CountryUpgradeModel* WorldV3SimulationController::TryCreateUpgradeStateForCountry(
    const WorldV3CountryModel& country) {
  std::vector<WorldV3CountryUpgradeModel>& all = state_.countryUpgradeStates;
  if (std::ranges::find(all, &country, CountryOf) != all.end()) return nullptr;
  const int before = std::max(0, static_cast<int>(state_.localPlayer.countries.size()) - 1);
  all.push_back({.country = &country, .capturedCountryCount = before});
  ServiceLocator::CompletedCountriesCount = static_cast<int>(all.size());
  return &all.back();
}

WorldV3Countries WorldV3SimulationController::GetPickableCountries(bool excludePlayerCurrentFillingCountry,
                                                                   bool excludeLockedContinents) const {
  const auto find = [&](bool alsoOfQuest) {
    return LocalPlayer().GetPickableCountries(excludePlayerCurrentFillingCountry, excludeLockedContinents, alsoOfQuest);
  };
  const WorldV3Countries found = find(false);
  return found.empty() ? find(true) : found;  // if nothing was found, only the quest's country may be left
}

// ---- changing owners ----

int WorldV3SimulationController::SetCountryOwner(const WorldV3CountryModel& country, WorldV3PlayerModel* player) {
  bool wasLocal = false;
  for (WorldV3PlayerModel* other : AllPlayers()) {
    const auto isIt = [&country](const WorldV3CountryRef& owned) { return owned == &country; };
    if (std::erase_if(other->countries, isIt) > 0) wasLocal = other->isLocalPlayer;
  }
  if (!player) return 0;
  player->countries.emplace_back(&country);
  if (player->isLocalPlayer) TryCreateUpgradeStateForCountry(country);
  if (!wasLocal || player->isLocalPlayer) return 0;
  if (!isGoldenShieldActive_) AddPendingActivityLogEntry(country, *player, WorldV3AttackLogEntryTypes::Takeover);
  return 1;
}

void WorldV3SimulationController::AddPendingActivityLogEntry(const WorldV3CountryModel& country,
                                                             const WorldV3PlayerModel& player,
                                                             WorldV3AttackLogEntryTypes type) {
  constexpr std::size_t longest = 20, mostWaiting = 100;  // limits the log after a long absence
  LogInfo("[WorldV3SimulationController] Add Activity Log, type = {}, country = {}", NameOf(type), country.name);
  WorldV3AttackLogEntryModel& entry = state_.attackLogPendingEntries.emplace_back();
  entry.country = &country;
  entry.type = type;
  entry.player = player;
  if (state_.attackLogPendingEntries.size() > mostWaiting) {
    state_.attackLogPendingEntries.erase(state_.attackLogPendingEntries.begin());
  }
  std::vector<WorldV3AttackLogEntryModel>& history = state_.attackLogHistoryEntries;
  if (history.size() >= longest) history.erase(history.begin());  // removes the oldest entry
}
int WorldV3SimulationController::ReadActivityLog() {
  std::vector<WorldV3AttackLogEntryModel> news = std::exchange(state_.attackLogPendingEntries, {});
  std::vector<WorldV3AttackLogEntryModel>& history = state_.attackLogHistoryEntries;
  history.insert(history.end(), news.begin(), news.end());
  Save();
  return static_cast<int>(news.size());
}

// ---- the rivals' actions ----

struct WorldV3SimulationController::Turn {
  bool canInteractWithPlayer = false;
  int budget = 0;
  int lostThisStep = 0;  // the player's countries lost to all pools
};

void WorldV3SimulationController::Step(bool canInteractWithPlayer) {
  ++state_.roundCount;
  if (!Config<WorldV3Config>().isOpponentEnabled) return;
  WelcomeOpponents();
  TryReplenishShields();
  std::vector<std::size_t> order(state_.attackPools.size());
  for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
  Shuffle(order.begin(), order.end());
  Turn turn{.canInteractWithPlayer = canInteractWithPlayer};
  for (const std::size_t pool : order) PlayPool(pool, turn);
  BreakOff();
  for (WorldV3PlayerModel* rival : AllOpponents()) rival->shields = std::min(rival->shields + 1, mostShields);
  UpdateLeader();
  Save();
}

void WorldV3SimulationController::WelcomeOpponents() {
  const WorldV3CountryModel* const filling = WorldV3PersistenceController().CurrentCountry();
  if (!isCreated_ || !filling) return;
  if (!state_.attackPools.empty()) return;
  SpawnOpponents(Config<WorldV3Config>().opponentStartCount, *filling);
  Save();
}

void WorldV3SimulationController::PlayPool(std::size_t pool, Turn& turn) {
  struct Attacker {
    WorldV3PlayerModel* rival;
    const WorldV3CountryModel* from;
  };
  turn.budget = Config<WorldV3Config>().opponentAttackCountPerPool;
  std::vector<Attacker> attackers;
  for (WorldV3PlayerModel& rival : state_.attackPools[pool].players) {
    if (!rival.countries.empty()) attackers.push_back({&rival, rival.countries.back()});
  }
  while (turn.budget > 0 && !attackers.empty()) {
    Shuffle(attackers.begin(), attackers.end());
    for (std::size_t i = attackers.size(); i-- > 0 && turn.budget > 0;) {
      if (TakeACountry(*attackers[i].rival, *attackers[i].from, turn)) continue;
      attackers.erase(attackers.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }
}

bool WorldV3SimulationController::TakeACountry(WorldV3PlayerModel& rival, const WorldV3CountryModel& from, Turn& turn) {
  WorldV3Countries candidates = rival.GetPickableCountries(from, true, false);
  constexpr std::ptrdiff_t mixed = 3;
  Shuffle(candidates.begin(), candidates.begin() + std::min(mixed, std::ssize(candidates)));
  return std::any_of(candidates.begin(), candidates.end(),
                     [&](const WorldV3CountryModel* country) { return Attack(rival, *country, turn); });
}

// Returns true if the rival now owns the country. The player's shields stop attacks, and rivals cannot take the
// player's last country.
bool WorldV3SimulationController::Attack(WorldV3PlayerModel& rival, const WorldV3CountryModel& country, Turn& turn) {
  const WorldV3Config& config = Config<WorldV3Config>();
  const auto take = [&] {
    turn.lostThisStep += SetCountryOwner(country, &rival);
    --turn.budget;
    return true;
  };
  WorldV3PlayerModel& player = state_.localPlayer;
  if (!player.Owns(&country)) return take();
  constexpr std::size_t last = 1;
  if (!turn.canInteractWithPlayer || turn.lostThisStep >= config.userMaxLoseCountriesCountPerStep ||
      player.countries.size() <= last) {
    return false;
  }
  if (isGoldenShieldActive_) {
    for (; turn.budget > 0; --turn.budget) {
      AddPendingActivityLogEntry(country, rival, WorldV3AttackLogEntryTypes::AttackGoldenShield);
    }
    return false;
  }
  for (; player.shields > 0 && turn.budget > 0; --turn.budget) {
    const int lost = std::min(player.shields, std::max(config.userShieldsLostPerAttackAttempt, 0));
    AddUserShields(-lost);
    for (int i = 0; i < lost; ++i) AddPendingActivityLogEntry(country, rival, WorldV3AttackLogEntryTypes::Attack);
  }
  return turn.budget > 0 && take();
}

// Returns how many entries of the activity log fulfil the condition.
template <class Condition>
static std::ptrdiff_t CountInLog(const WorldV3StateModel& state, Condition condition) {
  return std::ranges::count_if(state.attackLogPendingEntries, condition) +
         std::ranges::count_if(state.attackLogHistoryEntries, condition);
}

void WorldV3SimulationController::AttackPlayer(int attacks) {
  std::vector<WorldV3PlayerModel*> rivals = AllOpponents();
  std::erase_if(rivals, [](const WorldV3PlayerModel* rival) { return rival->countries.empty(); });
  std::vector<WorldV3CountryRef> targets = state_.localPlayer.countries;
  std::erase(targets, WorldV3CountryRef(WorldV3PersistenceController().CurrentCountry()));
  if (!Config<WorldV3Config>().isOpponentEnabled || rivals.empty() || targets.empty()) return;
  Shuffle(rivals.begin(), rivals.end());
  const auto attacksBy = [this](const WorldV3PlayerModel* rival) {
    return CountInLog(state_, [rival](const auto& entry) { return entry.player.id == rival->id; });
  };
  TryReplenishShields();
  Turn turn{.canInteractWithPlayer = true};
  for (int i = 0; i < attacks && !targets.empty(); ++i) {
    WorldV3PlayerModel& rival = **std::ranges::min_element(rivals, {}, attacksBy);
    const auto order = [this, from = rival.countries.back()->position](const WorldV3CountryRef& to) {
      const auto earlier = CountInLog(state_, [&to](const auto& entry) { return entry.country == to; });
      return std::pair(earlier, WayOnGlobe(to->position, from).Length());
    };
    const WorldV3CountryRef target = *std::ranges::min_element(targets, {}, order);
    turn.budget = 1;
    if (Attack(rival, *target, turn)) std::erase(targets, target);
  }
  UpdateLeader();
  Save();
}

// If a rival has become too large, a new rival takes over a corner of its land.
void WorldV3SimulationController::BreakOff() {
  const WorldV3Config& config = Config<WorldV3Config>();
  for (WorldV3AttackPoolModel& pool : state_.attackPools) {
    const std::size_t rivals = pool.players.size();
    for (std::size_t i = 0; i < rivals; ++i) {
      std::vector<WorldV3CountryRef> lost = pool.players[i].countries;
      if (lost.empty() || static_cast<int>(lost.size()) < config.opponentCountriesToBreakOff) continue;
      Vec2 centre;
      for (const WorldV3CountryRef& country : lost) {
        centre = centre + country->position * (1 / static_cast<float>(lost.size()));
      }
      const auto isNearer = [](Vec2 place) {
        return [place](const WorldV3CountryRef& a, const WorldV3CountryRef& b) {
          return DistanceSquared(a->position, place) < DistanceSquared(b->position, place);
        };
      };
      const Vec2 corner = (*std::max_element(lost.begin(), lost.end(), isNearer(centre)))->position;
      std::sort(lost.begin(), lost.end(), isNearer(corner));
      lost.resize(std::min(lost.size(), static_cast<std::size_t>(std::max(config.loseCountriesWhenBreakingOff, 0))));
      if (lost.empty()) continue;
      for (const WorldV3CountryRef& country : lost) SetCountryOwner(*country, nullptr);
      pool.AddPlayer(CreateOpponent());
      SetCountryOwner(*lost.front(), &pool.players.back());
    }
  }
}

void WorldV3SimulationController::UpdateLeader() {
  WorldV3PlayerModel* leader = &state_.localPlayer;
  for (WorldV3PlayerModel* rival : AllOpponents()) {
    if (rival->countries.size() > leader->countries.size()) leader = rival;
  }
  for (WorldV3PlayerModel* player : AllPlayers()) player->isInLead = player == leader;
  for (auto* entries : {&state_.attackLogPendingEntries, &state_.attackLogHistoryEntries}) {
    for (WorldV3AttackLogEntryModel& entry : *entries) entry.player.isInLead = entry.player.id == leader->id;
  }
}

// ---- the player's shields ----

void WorldV3SimulationController::AddUserShields(int shields, bool restartsWaiting) {
  const int before = state_.localPlayer.shields;
  state_.localPlayer.shields = std::clamp(before + shields, 0, mostShields);
  if (restartsWaiting || (shields < 0 && before >= mostShields)) {
    state_.lastShieldReplenishedDate = ServiceLocator::TimeProvider().UtcNow().UnixSeconds();
  }
}

static std::int64_t ShieldSeconds() {
  return std::max(Config<WorldV3Config>().userShieldReplenishDurationHours, 0) * std::int64_t{3600};
}

void WorldV3SimulationController::TryReplenishShields() {
  if (!isCreated_ || !Date::IsKnown()) return;
  const Date now = ServiceLocator::TimeProvider().UtcNow();
  std::int64_t& start = state_.lastShieldReplenishedDate;
  start = Date::FromUnixSeconds(start).AsStartOfWait(now).UnixSeconds();
  bool any = false;
  while (state_.localPlayer.shields < mostShields && now.UnixSeconds() - start >= ShieldSeconds()) {
    AddUserShields(1);
    start += ShieldSeconds();
    any = true;
  }
  if (any) ShieldReplenish.Raise();
}

double WorldV3SimulationController::RemainingShieldReplenishTime() const {
  const std::int64_t waited = ServiceLocator::TimeProvider().UtcNow().UnixSeconds() - state_.lastShieldReplenishedDate;
  return static_cast<double>(std::clamp(ShieldSeconds() - waited, std::int64_t{0}, ShieldSeconds()));
}

void WorldV3SimulationController::SetGoldenShieldActive(bool active) {
  isGoldenShieldActive_ = active;
  if (!active || state_.localPlayer.shields >= mostShields) return;
  AddUserShields(mostShields);
  ShieldReplenish.Raise();
}

// ---- for testers ----

void WorldV3SimulationController::OwnAllFreeCountries(const WorldV3CountryModel* except) {
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country != except && !GetCountryOwner(*country)) SetCountryOwner(*country, &state_.localPlayer);
  }
  Save();
  Change.Raise();
}
void WorldV3SimulationController::DebugSetAllCountriesOwned() { OwnAllFreeCountries(nullptr); }
void WorldV3SimulationController::DEBUG_SetAllCountriesOwnedExceptOne() {
  const auto world = WorldV3Controller::Instance();
  OwnAllFreeCountries(world ? world->CurrentPlayerPlayingCountry() : nullptr);
}

// Needs two rivals with a country, so that one can lose it.
void WorldV3SimulationController::DebugSetAllCountriesOwnedIncludingOpponentsMinusOne() {
  const auto rivals = AllOpponents();
  int theirs = 0;
  for (const WorldV3AttackPoolModel& pool : state_.attackPools) theirs += pool.TotalCountryCount();
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    const WorldV3PlayerModel* const owner = GetCountryOwner(*country);
    if (owner == &state_.localPlayer || (owner && (rivals.size() < 2 || theirs < 2))) continue;
    if (owner) --theirs;
    SetCountryOwner(*country, &state_.localPlayer);
  }
  Save();
  Change.Raise();
}

void WorldV3SimulationController::DebugStepPlayerAndOpponents() {
  WorldV3Countries next = GetPickableCountries(true, WorldV3ContinentSegmentationController::IsActive());
  next.resize(std::min<std::size_t>(next.size(), 2));
  for (const WorldV3CountryModel* country : next) SetCountryOwner(*country, &state_.localPlayer);
  WorldV3EconomyController::AddCoins(Config<WorldV3Config>().stepSimulationPerGamesCount * 100,
                                     TransactionPlacementID::IDLE_EARNINGS);
  DebugStepOpponents();
}
void WorldV3SimulationController::DebugStepOpponents() {
  Step(true);
  Save();
  Change.Raise();
}

void WorldV3SimulationController::DebugSetBackReplenishDateForOneShield() {
  state_.lastShieldReplenishedDate = ServiceLocator::TimeProvider().UtcNow().UnixSeconds() - ShieldSeconds();
}

void WorldV3SimulationController::DebugReset() {
  const auto& owned = state_.localPlayer.countries;
  const WorldV3CountryModel* const first =
      owned.empty() ? WorldV3PersistenceController().CurrentCountry() : owned.front().model;
  if (!first) return;
  isCreated_ = false;
  Create(*first);
  WelcomeOpponents();
  Change.Raise();
}

}  // namespace game
