#include "game/world/WorldV3Controller.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/namesandphotos/PlayerProfile.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SceneLoader.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3AnalyticsController.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/map/WorldV3PlayerProfilePictureController.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3UsaStatesAsCountriesController.h"
#include "sdk/analytics/DeviceUtils.h"

namespace game {

namespace {
constexpr float dissolve = 0.3f;  // seconds of the fade between screens

WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }
bool HasMilestones() { return Config<CountryMilestonesConfig>().isEnabled; }
bool IsPlayingQuest() {
  const auto quests = WorldV3QuestController::Instance();
  return quests && quests->IsQuestBeingPlayedNow();
}
void UpdateHome() {
  if (const auto home = Expected<WorldV3HomeController>()) home->UpdateHome();
}

// Returns true if the fill screen offers a paint bucket after this level. Only the screen with gifts offers it: the
// other screen would offer one video after another.
bool IsPaintBucketActive() {
  const WorldV3Config& config = Config<WorldV3Config>();
  const bool isEmpty = RoundToInt(config.paintbucketFillAmount * 100.0) <= 0;
  if (!Config<PaintBucketInMainMenuConfig>().isEnabled || !HasMilestones() || isEmpty) return false;
  const int games = ServiceLocator::GetGameCount(), interval = config.levelEndPaintbucketShowInterval;
  if (games < config.levelEndPaintBucketFirstTimeAppearance) return false;
  return interval == 0 || (games > 0 && games % interval == 0);
}
}  // namespace

// ---- the player's state ----

bool WorldV3Controller::IsActive() { return Config<WorldV3Config>().isEnabled && Instance() && !IWorldMap::isBroken; }
const WorldV3CountryModel* WorldV3Controller::CurrentPlayerFillingCountry() const { return stored_.CurrentCountry(); }
const WorldV3CountryModel* WorldV3Controller::CurrentPlayerPlayingCountry() const {
  return IsPlayingQuest() ? WorldV3QuestController::Instance()->GetCurrentQuest()->country.model
                          : CurrentPlayerFillingCountry();
}
float WorldV3Controller::CurrentPlayerFillingProgress() const {
  return IsInWorldCompletedMode() ? 0 : stored_.CurrentCountryProgress();
}
bool WorldV3Controller::IsFirstTimeUserExperience() const { return !stored_.IsFtueCompleted(); }
bool WorldV3Controller::IsInWorldCompletedMode() const { return stored_.IsInWorldCompletedMode(); }

// ---- creating the world ----

void WorldV3Controller::OnStart() {
  if (!IWorldMap::IsReached()) return;
  Initialize();
  OnMainMenuOpened();
}
void WorldV3Controller::OnDisabled() {
  if (std::exchange(isFrozen_, false)) Clock::SetTimeScale(1);
}

void WorldV3Controller::Initialize() {
  if (isInitialized_ || !IsActive()) return;
  if (WorldV3Atlas::ActiveCountries().empty()) {
    IWorldMap::isBroken = true;
    return LogError("assets/tables/world/countries.json has no country: the game goes on without the world map.");
  }
  isInitialized_ = true;
  const auto states = WorldV3UsaStatesAsCountriesController::Instance();
  if (states) states->SetActivated(Config<WorldV3Config>().isUsaDividedInStates);
  World().Load();
  TryCreateWorld();
  World().WelcomeOpponents();
  // Countries may be left: an earlier release ended the world too soon, or an update has added a country.
  if (IsInWorldCompletedMode() && !OwnsWorld()) stored_.SetIsInWorldCompletedMode(false);
  if (HasMilestones()) stored_.SetIsFtueCompleted(true);
  for (const Ref<WorldV3AbstractCountryFillScreen>& screen : {countryFillScreen, countryFillScreenCountryMilestones}) {
    if (!screen) continue;
    screen->Continue.Add(this, &WorldV3Controller::OnCountryFillContinueClicked);
    screen->PaintbucketClick.Add(this, &WorldV3Controller::OnCountryPaintbucketClicked);
    screen->PaintBucketRvClick.Add(this, [this] { PaintForVideo(Config<WorldV3Config>().paintbucketFillAmount); });
  }
}

// Sets names and pictures of rivals, unless the scene has set them.
static void FindRivals() {
  PseudoPool& names = World().nicknames;
  const auto faces = WorldV3PlayerProfilePictureController::Instance();
  const bool lacksNames = names._strings.empty(), lacksFaces = faces && faces->allProfilePictures.empty();
  if (!lacksNames && !lacksFaces) return;
  constexpr int rivals = 40;
  if (lacksNames) names.name = "rivals";
  std::set<std::string> pictures;  // a set, since some players share a picture
  for (const PlayerProfile& profile : PlayerProfileGenerator::GetRandomProfiles(rivals)) {
    if (lacksNames) names._strings.push_back(profile.Name);
    pictures.insert(profile.Picture);
  }
  if (lacksFaces) faces->allProfilePictures.assign(pictures.begin(), pictures.end());
}

void WorldV3Controller::TryCreateWorld() {
  Initialize();
  if (!isInitialized_) return;
  FindRivals();
  if (!CurrentPlayerFillingCountry()) {
    const WorldV3CountryModel* next = &GetPlayerStartCountry();
    const auto* owner = World().GetCountryOwner(*next);
    if (owner && owner->isLocalPlayer) {
      const WorldV3Countries others = World().GetPickableCountries(false, false);
      if (!others.empty()) next = others.front();
    }
    stored_.SetCurrentCountryCode(next->code);
  }
  World().Create(*CurrentPlayerFillingCountry());
}

const WorldV3CountryModel& WorldV3Controller::GetPlayerStartCountry() const {
  const WorldV3CountryModel* const home = WorldV3Atlas::Find(sdk::PrivacyUtils::GetLocale());
  if (home && home->IsActive()) return *home;
  const auto states = WorldV3UsaStatesAsCountriesController::Instance();
  const WorldV3CountryModel* const usual[] = {WorldV3Atlas::Find("US"),
                                              states ? states->GetUserStateOrFallback() : nullptr};
  for (const WorldV3CountryModel* country : usual) {
    if (country && country->IsActive()) return *country;
  }
  const WorldV3Countries others = WorldV3Atlas::ActiveCountries();
  const auto large = std::ranges::find(others, false, &WorldV3CountryModel::isTiny);
  const WorldV3CountryModel& other = large != others.end() ? **large : *others.front();
  LogWarning("The usual first country is missing in countries.json: the player begins in {}.", other.code);
  return other;
}

void WorldV3Controller::OnMainMenuOpened() {
  LetRivalsAttack();
  if (const auto quests = Expected<WorldV3QuestController>()) {
    quests->SetQuestBeingPlayedNow(false);
    if (!IsFirstTimeUserExperience()) quests->TrySetQuestAvailable(false);
  }
  if (const auto states = Expected<WorldV3UsaStatesAsCountriesController>()) states->TryDetermineAccurateRegion();
}

void WorldV3Controller::SetBGVisibility(bool isVisible) { SetActiveAll(worldBgs, isVisible); }

// ---- after a level ----

void WorldV3Controller::OnGameEnd(bool isLost) {
  isLevelLost_ = isLost;
  TakeIn(ServiceLocator::LastCompletedPercent, false);
}

void WorldV3Controller::TakeIn(float points, bool isPaint) {
  Initialize();
  if (!isInitialized_) return;
  OnAnimationStart.Raise();
  FillCountry(points, isPaint);
  hasTakenIn_ = true;
}

void WorldV3Controller::FillCountry(float points, bool isPaint) {
  if (IsInWorldCompletedMode()) return LeaveWorldCompletedMode();
  const WorldV3CountryModel* const country = CurrentPlayerFillingCountry();
  const float from = stored_.CurrentCountryProgress();
  const bool isQuest = IsPlayingQuest() && !isPaint;
  if (from >= fullCountry && !isQuest) return ChooseNext(*country);  // without a new level, for example after the map
  if (!isPaint) TrySimulateWorldStep();                              // a video does not count as a level
  if (isQuest) return TakeInQuest(points);

  const bool isFirstTime = IsFirstTimeUserExperience();
  const float sum = static_cast<float>(RoundToInt((std::ceil(points) / 100 + from) * 100)) / 100;
  const float to = isFirstTime ? CountFirstGame() : sum;
  if (isFirstTime && stored_.IsFtueCompleted()) {
    stored_.SetCurrentCountryProgress(0);  // the first country begins now
  } else {
    stored_.SetCurrentCountryProgress(to);
    if (to >= fullCountry) isFirstTime ? GiveToPlayer(*country) : WinCountry(*country);
  }
  ShowFill(
      {.country = country, .points = points, .from = from, .to = to, .isFirstTime = isFirstTime, .isPaint = isPaint});
}

// Counts one of the first levels, which fill no country. Returns the new progress: each level fills a third of the
// screen.
float WorldV3Controller::CountFirstGame() {
  constexpr float steps[] = {0.33f, 0.66f, 1};
  const int played = stored_.FtueGamesPlayed();
  stored_.SetFtueGamesPlayed(played + 1);
  stored_.SetIsFtueCompleted(played + 1 >= Config<WorldV3Config>().firstTimeUserExperienceGamesCount);
  return steps[std::clamp(played, 0, 2)];
}

// Offers the next countries if the current one was already full. If the program had ended on the fill screen of the
// full country, first does what follows that screen.
void WorldV3Controller::ChooseNext(const WorldV3CountryModel& taken) {
  WorldV3WorldOpenModel choice{.openType = WorldV3WorldOpenTypes::ChooseInstantly};
  GiveToPlayer(taken);
  if (stored_.UnfinishedCountryCode() == taken.code) {
    choice = {.openType = WorldV3WorldOpenTypes::Choose, .unlockContinent = FinishCountry(taken)};
  }
  if (!OwnsWorld()) return OpenWorld(choice);
  OnAnimationComplete.Raise();
}

// Gives the player the whole country if the task is completed.
void WorldV3Controller::TakeInQuest(float points) {
  const auto quests = WorldV3QuestController::Instance();
  const WorldV3CountryModel* const country = CurrentPlayerPlayingCountry();
  if (!country || !quests->IsQuestCompleted()) {
    OnMainMenuOpened();
    return OpenWorld({.wasQuestFailed = true});
  }
  WorldV3AnalyticsController::OnQuestCompleted(*quests->GetCurrentQuest());
  WinCountry(*country);
  quests->SetCompleted();
  ShowFill({.country = country, .points = points, .to = 1, .isQuest = true});
}

void WorldV3Controller::TrySimulateWorldStep() {
  if (IsFirstTimeUserExperience() || (HasMilestones() && World().LocalPlayer().countries.empty())) return;
  const int games = stored_.GamesPlayedSinceLastSimulationStep() + 1;
  const bool isTheirTurn = games >= Config<WorldV3Config>().stepSimulationPerGamesCount;
  stored_.SetGamesPlayedSinceLastSimulationStep(isTheirTurn ? 0 : games);
  if (isTheirTurn) World().Step(Config<WorldV3Config>().mostAttacksOnUserPerDay <= 0);
}

// Lets rivals attack once a day, but only if the player has won a country since their last attack. So rivals take back
// only a share of what the player wins, however few levels that player plays. The first call only stores the date, so
// that no attack follows directly after this feature is switched on.
void WorldV3Controller::LetRivalsAttack() {
  const WorldV3Config& config = Config<WorldV3Config>();
  if (config.mostAttacksOnUserPerDay <= 0 || !Date::IsKnown() || !World().IsCreated()) return;
  // Seconds; less than 24 hours, since the player may come earlier tomorrow than today.
  constexpr double day = 20 * 3600;
  const Date now = ServiceLocator::TimeProvider().UtcNow(), last = stored_.LastAttackDate();
  const bool isDue = stored_.HasAttackDate() && now.SecondsSince(last) >= day;
  if (!stored_.HasAttackDate() || last > now || isDue) stored_.SetLastAttackDate(now);
  const auto countries = [] { return static_cast<int>(World().LocalPlayer().countries.size()); };
  const bool hasWon = countries() != stored_.CountriesAfterAttack() || IsInWorldCompletedMode();
  if (!isDue || !hasWon || countries() < config.minimumUserCountriesBeforeAttacks) return;
  World().AttackPlayer(1 + Random::Shared().Below(config.mostAttacksOnUserPerDay));
  stored_.SetCountriesAfterAttack(countries());
  if (IsInWorldCompletedMode() && !OwnsWorld()) stored_.SetIsInWorldCompletedMode(false);
}

void WorldV3Controller::LeaveWorldCompletedMode() {
  if (OwnsWorld()) return OnAnimationComplete.Raise();
  stored_.SetIsInWorldCompletedMode(false);
  stored_.SetGamesPlayedSinceLastSimulationStep(0);
  OpenWorldChooseCountryInstantly();
}

void WorldV3Controller::GiveToPlayer(const WorldV3CountryModel& country) {
  if (!World().LocalPlayer().Owns(&country)) World().SetCountryOwner(country, &World().ChangeState().localPlayer);
  World().Save();
  if (OwnsWorld()) stored_.SetIsInWorldCompletedMode(true);
}
void WorldV3Controller::WinCountry(const WorldV3CountryModel& country) {
  FinishCountryOfLastStart();
  stored_.SetUnfinishedCountryCode(country.code);
  GiveToPlayer(country);
}
bool WorldV3Controller::OwnsWorld() const {
  // In quests, the player may win all other countries before this one is full.
  if (!World().LocalPlayer().Owns(CurrentPlayerFillingCountry())) return false;
  return World().GetPickableCountries(WorldV3ContinentSegmentationController::IsActive(), false).empty();
}

// ---- the fill screen ----

Ref<WorldV3AbstractCountryFillScreen> WorldV3Controller::CurrentFillScreen() const {
  return HasMilestones() ? countryFillScreenCountryMilestones : countryFillScreen;
}

void WorldV3Controller::ShowFill(const Fill& fill) {
  fill_ = fill;
  const auto screen = CurrentFillScreen();
  if (!screen) {
    LogWarning("The scene has no screen that shows how a country fills.");
    return OnCountryFillContinueClicked();
  }
  screen->Country = fill.country;
  screen->PaintbucketEnabled = IsPaintBucketActive();
  screen->PaintbucketFillAmount = Config<WorldV3Config>().paintbucketFillAmount;
  screen->IsFirstTimeUserExperience = fill.isFirstTime;
  screen->IsQuest = fill.isQuest;
  screen->IsPaintbucket = fill.isPaint;
  screen->IsLevelLost = fill.isPaint || isLevelLost_;
  const auto shapes = CountryShapesController::Instance();
  const bool isPainted = screen->Colors.has_value();  // painted for an earlier country
  if (shapes && (isPainted || !shapes->HasUsualColor())) screen->Colors = shapes->GetCountryColors();
  screen->StealingFromOpponent = fill.isQuest ? std::nullopt : stored_.CurrentStealingFromOpponent();
  WorldV3CountryFillShow how = {.showFill = !fill.isPaint, .allowPaintbucket = hasTakenIn_ && !fill.isPaint};
  if (fill.isPaint) how.pauseDuration = how.delay = 0;  // the country grows while the bucket is poured
  try {
    screen->Show(fill.points / 100, fill.from, fill.to, how);
  } catch (...) {  // a reference is missing: the level still counts, and the player returns home
    LogException(screen->LogName());
    OnCountryFillContinueClicked();
  }
}

static void TrackWon(const WorldV3CountryModel& country) {
  const auto isHere = [&](const WorldV3CountryRef& one) { return one->Continent == country.Continent; };
  const auto owned = std::ranges::count_if(World().LocalPlayer().countries, isHere);
  WorldV3AnalyticsController::OnCountryCompleted(country, static_cast<int>(owned));
}

// Called once for each won country: reports it, and may open the next continent.
std::optional<WorldV3PendingContinentUnlockModel> WorldV3Controller::FinishCountry(const WorldV3CountryModel& country) {
  stored_.SetUnfinishedCountryCode("");
  const auto continents = WorldV3ContinentSegmentationController::Instance();
  const auto opened = continents ? continents->TryUnlockNextContinent(true) : std::nullopt;
  OnCountryComplete.Raise(country);
  TrackWon(country);
  return opened;
}

// If the program had ended on the fill screen of a quest's country, does what follows that screen. ChooseNext does the
// same for the country at home. Waits until the map opens or another country is won: the continent that may open now is
// known only to this object until the map shows it.
void WorldV3Controller::FinishCountryOfLastStart() {
  const WorldV3CountryModel* const won = WorldV3Atlas::Find(stored_.UnfinishedCountryCode());
  if (won && won != CurrentPlayerFillingCountry()) unseenContinent_ = FinishCountry(*won);
}

void WorldV3Controller::OnCountryFillContinueClicked() {
  Graphics::Dissolve(dissolve);
  if (const auto screen = CurrentFillScreen()) screen->Hide();
  const bool isFull = fill_.country && (fill_.to >= fullCountry || fill_.isQuest);
  const bool isWon = isFull && !fill_.isFirstTime;
  WorldV3WorldOpenModel next{.openType = fill_.isQuest ? WorldV3WorldOpenTypes::RewardForLastQuest
                                                       : WorldV3WorldOpenTypes::Choose};
  if (isWon) {
    next.unlockContinent = FinishCountry(*fill_.country);
  } else if (isFull) {
    OnCountryComplete.Raise(*fill_.country);
  }
  const bool opensMap = isWon && !OwnsWorld();
  if (fill_.isQuest) OnMainMenuOpened();  // the quest has ended
  if (opensMap) return OpenWorld(next);
  CloseWorld();
  OnAnimationComplete.Raise();
}

void WorldV3Controller::OnCountryPaintbucketClicked() {
  const auto screen = CurrentFillScreen();
  if (!screen) return;
  screen->SetBlockerEnabled(true);
  const float from = stored_.CurrentCountryProgress();
  fill_.to = from + Config<WorldV3Config>().paintbucketFillAmount;
  stored_.SetCurrentCountryProgress(fill_.to);
  if (fill_.to >= fullCountry) WinCountry(*CurrentPlayerFillingCountry());
  screen->ApplyPaintbucket(from, fill_.to);
}

// Blocks the screen until the video has ended.
void WorldV3Controller::PaintForVideo(float bucket, std::function<void()> watched) {
  const auto ads = VortelAdsManager::Instance();
  const auto scenes = SceneLoader::Instance();
  if (!ads || !ads->IsVideoReady() || stored_.CurrentCountryProgress() >= fullCountry) return;
  const auto screen = CurrentFillScreen();
  const bool isAtHome = !screen || !screen->Object().IsActiveInScene();
  if (isAtHome && scenes && scenes->IsAway()) return;  // the player has also pressed PLAY or BASE
  isAtHome ? OnAnimationStart.Raise() : screen->SetBlockerEnabled(true);
  ads->ShowVideo(
      [self = Ref<WorldV3Controller>(*this), screen, isAtHome, bucket, watched = std::move(watched)](bool isWatched) {
        if (!self) return;
        if (isWatched && watched) watched();
        if (!isWatched) return isAtHome ? self->OnAnimationComplete.Raise() : screen->SetBlockerEnabled(false);
        ServiceLocator::LastCompletedPercent = static_cast<float>(RoundToInt(bucket * 100.0));
        if (isAtHome) Graphics::Dissolve(dissolve);
        self->TakeIn(ServiceLocator::LastCompletedPercent, true);
      },
      isAtHome ? WorldV3HomeController::PaintPlacement : "PaintRV");
}

// ---- the map of the world ----

void WorldV3Controller::OpenWorld(WorldV3WorldOpenModel openModel) {
  Initialize();
  if (openModel.openType == WorldV3WorldOpenTypes::Default) LetRivalsAttack();  // the game may run for days
  FinishCountryOfLastStart();
  ShowUnseenContinent(openModel);
  const WorldV3CountryModel* const filling = CurrentPlayerFillingCountry();
  const auto map = WorldV3MapController::Instance();
  isOpened_ = true;
  if (filling && stored_.CurrentCountryProgress() >= fullCountry) {
    if (!IsInWorldCompletedMode() || World().GetCountryOwner(*filling)) GiveToPlayer(*filling);
    stored_.SetCurrentStealingFromOpponent(nullptr);
  }
  World().TryReplenishShields();
  if (!map) {
    LogWarning("The scene has no map of the world.");
    return;
  }
  map->PlayerCurrentCountry = filling;
  map->FillCountryClick.Remove(this, &WorldV3Controller::OnFillCountryClicked);
  map->FillCountryClick.Add(this, &WorldV3Controller::OnFillCountryClicked);
  map->CloseClick.Remove(this, &WorldV3Controller::OnMapClosed);
  map->CloseClick.Add(this, &WorldV3Controller::OnMapClosed);
  map->Show(openModel);
  Open.Raise(true, openModel);
}

// Lets the map show how the unseen continent opens. A player who only wants to look around first sees the country that
// has opened it.
void WorldV3Controller::ShowUnseenContinent(WorldV3WorldOpenModel& openModel) {
  const bool canShow = openModel.openType != WorldV3WorldOpenTypes::ChooseInstantly;
  if (!unseenContinent_ || openModel.unlockContinent || !canShow) return;
  openModel.unlockContinent = std::exchange(unseenContinent_, std::nullopt);
  if (openModel.openType == WorldV3WorldOpenTypes::Default) {
    openModel.openType = WorldV3WorldOpenTypes::RewardForLastQuest;
  }
}

void WorldV3Controller::OnFooterMenuClicked() {
  Graphics::Dissolve(dissolve);
  OpenWorld({});
}

void WorldV3Controller::CloseWorld() {
  const auto map = WorldV3MapController::Instance();
  if (std::exchange(isOpened_, false) && map) map->SetEnabled(false);
  Open.Raise(false, {});
}

void WorldV3Controller::OnMapClosed() {
  Graphics::Dissolve(dissolve);
  CloseWorld();
  OnAnimationComplete.Raise();
}

void WorldV3Controller::OnFillCountryClicked(const WorldV3CountryModel& country,
                                             const WorldV3WorldOpenModel& openModel) {
  const auto map = WorldV3MapController::Instance();
  const auto quests = WorldV3QuestController::Instance();
  WorldV3PlayerModel* const owner = World().GetCountryOwner(country);
  if (owner && !owner->isLocalPlayer && owner->shields > 0) {
    --owner->shields;
    World().Save();
    return owner->FireShieldsChangedByCountry(country);
  }
  map->FillCountryClick.Remove(this, &WorldV3Controller::OnFillCountryClicked);
  map->CloseClick.Remove(this, &WorldV3Controller::OnMapClosed);  // the map closes without a click
  if (!openModel.IsChoice() && quests && quests->PlayableCountry() == &country) {
    LevelChoice::GiveUp();  // a bonus or boss level that the player has left waits at home
    quests->SetQuestBeingPlayedNow(true);
    WorldV3AnalyticsController::OnQuestStarted(*quests->GetCurrentQuest());
    StartRoutine(StartGame());
    return;
  }
  StartRoutine(MoveTo(&country));
}

Routine WorldV3Controller::MoveTo(const WorldV3CountryModel* chosen) {
  const WorldV3CountryModel& country = *chosen;
  WorldV3PlayerModel* const owner = World().GetCountryOwner(country);
  stored_.SetCurrentCountryProgress(0);
  stored_.SetCurrentCountryCode(country.code);
  stored_.SetCurrentStealingFromOpponent(owner && !owner->isLocalPlayer ? owner : nullptr);
  if (owner && !owner->isLocalPlayer) World().SetCountryOwner(country, nullptr);
  World().Save();
  if (const auto map = Expected<WorldV3MapController>()) {
    map->HidePickIndicatorsExceptFor(country);
    map->AnimateHopSkinTo(country);
  }
  constexpr float hop = 1.3f;
  co_await Seconds(hop);
  co_await StartGame();
}

// Returns to the home screen behind clouds.
Routine WorldV3Controller::StartGame() {
  constexpr float othersClose = 0.3f;
  const auto map = WorldV3MapController::Instance();
  const Ref<GameObject> clouds = map ? map->PlayStartLevelTransition() : nullptr;
  co_await RealSeconds(secondsToHome);
  CloseWorld();
  UpdateHome();
  co_await NextFrame();
  isFrozen_ = true;
  Clock::SetTimeScale(0);
  co_await RealSeconds(secondsBehindClouds);
  Clock::SetTimeScale(1);
  isFrozen_ = false;
  OnAnimationComplete.Raise();
  const auto scenes = SceneLoader::Instance();
  if (scenes && IsPlayingQuest()) scenes->GoOnFromHome();
  if (scenes && scenes->IsInLevel()) {  // the level begins at once, behind its own clouds
    co_await RealSeconds(othersClose);
  } else {
    Graphics::Dissolve(dissolve);
  }
  if (clouds) clouds->Destroy();
}

}  // namespace game
