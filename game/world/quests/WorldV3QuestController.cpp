#include "game/world/quests/WorldV3QuestController.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <queue>
#include <set>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/quests/WorldMapQuestManager.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3ContinentSegmentationController.h"
#include "game/world/state/WorldV3SaveFile.h"

namespace game {

RECORD_FIELDS(WorldV3ActiveQuestModel, country, taskModel, taskInstance, isStarted, isCompleted, questStartDate)

namespace {
constexpr const char *questKey = "activeQuest", *historyKey = "questCountryHistory";

struct History {
  std::vector<WorldV3CountryRef> countries;
  static const base::Record& Fields();
};
RECORD_FIELDS(History, countries)

double EndOf(const WorldV3ActiveQuestModel& quest) {
  return static_cast<double>(quest.questStartDate) + WorldV3QuestController::QuestDurationMinutes() * 60.0;
}
double Now() { return static_cast<double>(ServiceLocator::TimeProvider().UtcNow().UnixSeconds()); }
}  // namespace

void WorldV3ActiveQuestModel::Start() {
  questStartDate = ServiceLocator::TimeProvider().UtcNow().UnixSeconds();
  isStarted = true;
  taskInstance.QuestOfferDate = questStartDate;  // start of the level's countdown
  taskInstance.QuestOfferEndDate = questStartDate + WorldV3QuestController::QuestDurationMinutes() * std::int64_t{60};
}
bool WorldV3ActiveQuestModel::IsExpired() const { return isStarted && Now() > EndOf(*this); }
int WorldV3ActiveQuestModel::HoursSinceExpired() const {
  return static_cast<int>(std::floor((Now() - EndOf(*this)) / 3600));
}
void WorldV3ActiveQuestModel::ClearInterval() {
  questStartDate = 0;
  isStarted = true;
}
double WorldV3ActiveQuestModel::RemainingSeconds() const {
  const double duration = WorldV3QuestController::QuestDurationMinutes() * 60.0;
  return std::max(std::min(EndOf(*this) - Now(), duration), 0.0);  // limited, since the device's date may be wrong
}

int WorldV3QuestController::QuestDurationMinutes() { return Config<WorldV3Config>().questDurationMinutes; }

void WorldV3QuestController::OnStart() {
  if (const auto world = Expected<WorldV3Controller>()) {
    world->Open.Add(this, &WorldV3QuestController::OnOpenCloseWorld);
  }
}

void WorldV3QuestController::Load() {
  if (std::exchange(isLoaded_, true)) return;
  WorldV3ActiveQuestModel quest;
  History history;
  bool isEarlier = false;
  if (const std::string json = WorldV3SaveFile::Get(questKey); !json.empty() && FromJson(json, quest)) {
    activeQuest_ = quest;
    if (quest.taskInstance.Task == WorldMapQuestTasks::Undefined) {  // stored by an earlier release
      isEarlier = activeQuest_->isStarted = true;
      activeQuest_->taskInstance = DrawTask();
    }
    activeQuest_->taskModel = activeQuest_->taskInstance.Task;
    // The country was removed, or the USA is divided now: the next quest is due.
    if (!quest.country || !quest.country->IsActive()) activeQuest_->ClearInterval();
  }
  if (const std::string json = WorldV3SaveFile::Get(historyKey); !json.empty() && FromJson(json, history)) {
    questCountryHistory_ = history.countries;
  }
  if (isEarlier) Save();  // otherwise the next start would draw another task
}
void WorldV3QuestController::Save() const {
  if (!isLoaded_) return;
  if (activeQuest_) return SetStored(*activeQuest_, questCountryHistory_);
  WorldV3SaveFile::Set(historyKey, ToJson(History{questCountryHistory_}));
}

void WorldV3QuestController::DeleteStored() {
  WorldV3SaveFile::Delete(questKey);
  WorldV3SaveFile::Delete(historyKey);
}
void WorldV3QuestController::SetStored(const WorldV3ActiveQuestModel& quest,
                                       const std::vector<WorldV3CountryRef>& history) {
  WorldV3SaveFile::Set(questKey, ToJson(quest));
  WorldV3SaveFile::Set(historyKey, ToJson(History{history}));
}
void WorldV3QuestController::Restore(const WorldV3ActiveQuestModel& quest,
                                     const std::vector<WorldV3CountryRef>& history) {
  SetStored(quest, history);
  isLoaded_ = false;
  Load();
}

void WorldV3QuestController::UpdateQuestIfNecessary() {
  if (WorldV3Controller::IsActive()) TrySetQuestAvailable(false);
}
const WorldV3ActiveQuestModel* WorldV3QuestController::GetCurrentQuest() {
  UpdateQuestIfNecessary();
  return ActiveQuest();
}
const WorldV3CountryModel* WorldV3QuestController::PlayableCountry() {
  const WorldV3ActiveQuestModel* const quest = GetCurrentQuest();
  if (!quest || !quest->CanBePlayed()) return nullptr;
  const auto world = WorldV3SimulationController::Instance();
  const bool isTaken = world && world->GetCountryOwner(*quest->country.model);
  return isTaken ? nullptr : quest->country.model;
}

const WorldV3CountryModel* WorldV3QuestController::QuestCountry() {
  const auto quests = Instance();
  return quests ? quests->PlayableCountry() : nullptr;
}

bool WorldV3QuestController::IsDue() const {
  const WorldV3Config& config = Config<WorldV3Config>();
  if (isBeingPlayed_ || !config.IsQuestsEnabled) return false;
  if (activeQuest_) {
    const bool isOver = activeQuest_->IsExpired() || activeQuest_->isCompleted;
    if (!isOver || activeQuest_->HoursSinceExpired() < config.questIntervalHours) return false;
  }
  const auto owned = static_cast<int>(WorldV3SimulationController::Instance()->LocalPlayer().countries.size());
  if (owned < config.minimumUserCountriesBeforeQuestsEnabled) return false;
  return !WorldV3PersistenceController().IsQuestWinWaiting();  // the country of the last quest must be given first
}

void WorldV3QuestController::TrySetQuestAvailable(bool force) {
  const Ref<WorldV3SimulationController> world = WorldV3SimulationController::Instance();
  if (!world || !world->IsCreated()) return;
  Load();
  if (activeQuest_ && static_cast<double>(activeQuest_->questStartDate) > Now() && Date::IsKnown()) {
    activeQuest_->Start();  // the clock was wrong
    Save();
  }
  if (world->LocalPlayer().countries.empty()) return;
  if (!force && (!IsDue() || Clock::ForegroundTime() < nextSearch_)) return;
  constexpr std::size_t remembered = 3;
  if (activeQuest_ && activeQuest_->country &&
      (questCountryHistory_.empty() || questCountryHistory_.back() != activeQuest_->country.model)) {
    if (questCountryHistory_.size() >= remembered) questCountryHistory_.erase(questCountryHistory_.begin());
    questCountryHistory_.push_back(activeQuest_->country);
  }
  const WorldV3CountryModel* const country = DrawCountry();
  constexpr double untilNextSearch = 1;  // seconds; the map calls this in each frame
  nextSearch_ = country ? 0 : Clock::ForegroundTime() + untilNextSearch;
  if (!country) return;
  const WorldMapQuestActiveTaskData task = DrawTask();
  activeQuest_ = {.country = country, .taskModel = task.Task, .taskInstance = task};
  activeQuest_->Start();
  Save();
}

WorldMapQuestActiveTaskData WorldV3QuestController::DrawTask() {
  const auto& all = quests.empty() ? WorldMapQuestManager::Configuration().SupportedQuests : quests;
  if (all.empty()) return {};
  WorldV3PersistenceController stored;
  const int index = std::max(stored.QuestIndex(), 0);
  stored.SetQuestIndex(index + 1);
  const WorldMapQuestTaskData& task = all[static_cast<std::size_t>(index) % all.size()];
  const int count = task.Min + (task.Max > task.Min ? Random::Shared().Below(task.Max - task.Min) : 0);
  WorldMapQuestActiveTaskData given(task.Task, -1, count, QuestDurationMinutes());
  given.IsApproved = true;
  return given;
}

// A new quest starts when the player looks at the map.
void WorldV3QuestController::OnOpenCloseWorld(bool isOpened, const WorldV3WorldOpenModel& openModel) {
  UpdateQuestIfNecessary();
  if (!isOpened || openModel.openType != WorldV3WorldOpenTypes::Default || !activeQuest_ || activeQuest_->isStarted)
    return;
  activeQuest_->Start();
  Save();
}

// Returns the nearest country that is far enough away and can be reached through countries without an owner.
const WorldV3CountryModel* WorldV3QuestController::DrawCountry() const {
  const Ref<WorldV3SimulationController> world = WorldV3SimulationController::Instance();
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  std::set<const WorldV3CountryModel*> closed(questCountryHistory_.begin(), questCountryHistory_.end());
  for (const WorldV3PlayerModel* player : world->AllPlayers()) {
    closed.insert(player->countries.begin(), player->countries.end());
  }
  closed.insert(WorldV3PersistenceController().CurrentCountry());
  if (activeQuest_) closed.insert(activeQuest_->country);

  struct Step {
    float distance;
    int number;  // breaks ties: the first one wins
    const WorldV3CountryModel *origin, *country;
    bool operator>(const Step& other) const {
      return distance != other.distance ? distance > other.distance : number > other.number;
    }
  };
  std::priority_queue<Step, std::vector<Step>, std::greater<>> next;
  int number = 0;
  const auto addNeighbours = [&](const WorldV3CountryModel* origin, const WorldV3CountryModel& from, float distance) {
    for (const WorldV3NearestCountryModel& near : from.NearestCountries()) {
      if (!closed.contains(near.countryModel)) {
        next.push({distance + near.distance, number++, origin, near.countryModel});
      }
    }
  };
  for (const WorldV3CountryRef& owned : world->LocalPlayer().countries) addNeighbours(owned, *owned.model, 0);

  std::vector<const WorldV3CountryModel*> order;
  std::map<const WorldV3CountryModel*, float> best;
  while (!next.empty()) {
    const Step step = next.top();
    next.pop();
    if (continents && !continents->IsCountryUnlocked(*step.country)) continue;
    const Vec2 way = step.country->position - step.origin->position;
    const float distance = way.x * way.x + way.y * way.y;
    const auto [found, isNew] = best.emplace(step.country, distance);
    found->second = std::min(found->second, distance);
    if (!isNew) continue;
    order.push_back(step.country);
    addNeighbours(step.origin, *step.country, distance);
  }
  const WorldV3CountryModel *nearest = nullptr, *chosen = nullptr;
  for (const WorldV3CountryModel* country : order) {
    const float distance = best[country];
    if (!nearest || distance < best[nearest]) nearest = country;
    if (distance >= minDistanceFromPlayerCountry && (!chosen || distance < best[chosen])) chosen = country;
  }
  return chosen || !WorldV3ContinentSegmentationController::IsActive() ? chosen : nearest;
}

const WorldV3ActiveQuestModel* WorldV3QuestController::PlayedQuest() {
  const auto quests = Instance();
  return quests && quests->isBeingPlayed_ ? quests->GetCurrentQuest() : nullptr;
}
void WorldV3QuestController::SetQuestBeingPlayedNow(bool isPlayed) {
  const bool was = std::exchange(isBeingPlayed_, isPlayed && activeQuest_);
  const auto tasks = WorldMapQuestManager::Instance();
  if (!tasks || (!was && !isBeingPlayed_)) return;
  ClearCurrentQuestProgress();
  if (!isBeingPlayed_) tasks->SaveData.ActiveTask = {};
  tasks->SaveChanges();
}
void WorldV3QuestController::ClearCurrentQuestProgress() {
  UpdateQuestIfNecessary();
  if (!activeQuest_) return;
  activeQuest_->taskInstance.IsCompletedInPrevSession = false;
  activeQuest_->taskInstance.CurrentCount = 0;
  const auto tasks = WorldMapQuestManager::Instance();
  if (isBeingPlayed_ && tasks) tasks->SaveData.ActiveTask = activeQuest_->taskInstance;
}
bool WorldV3QuestController::IsQuestCompleted() const {
  const auto tasks = WorldMapQuestManager::Instance();
  return isBeingPlayed_ && tasks && tasks->SaveData.ActiveTask.IsCompleted();
}
void WorldV3QuestController::SetQuestCompleted() {
  if (const auto tasks = Expected<WorldMapQuestManager>()) tasks->SaveData.ActiveTask.IsCompletedInPrevSession = true;
}
void WorldV3QuestController::LeaveIfExpired() {
  if (activeQuest_ && activeQuest_->IsExpired() && !IsQuestCompleted()) SetQuestBeingPlayedNow(false);
}
void WorldV3QuestController::SetCompleted() {
  if (!activeQuest_) return;
  activeQuest_->isCompleted = true;
  Save();
}

}  // namespace game
