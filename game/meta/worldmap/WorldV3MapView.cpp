#include "game/meta/worldmap/WorldV3MapView.h"

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/tween/Motion.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3HapticsController.h"
#include "game/meta/worldmap/WorldV3Outlines.h"
#include "game/meta/worldmap/WorldV3PersistenceController.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace game {

namespace {
constexpr std::size_t mostChoices = 3;

WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }
// None while continents do not matter.
Ref<WorldV3ContinentSegmentationController> Continents() {
  return WorldV3ContinentSegmentationController::IsActive() ? WorldV3ContinentSegmentationController::Instance()
                                                            : nullptr;
}
Vec2 MiddleOf(const WorldV3CountryModel& country) { return WorldV3Outlines::OnMap(country.position); }
}  // namespace

// ---- drawing ----

void WorldV3MapView::UpdateView(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel) {
  StopRoutines();
  choosablePlayerCountries_.clear();
  sights->ClearMarks();
  sights->GlowAround(nullptr);
  sights->ShowContinentUnlocked(nullptr);
  sights->ShowChoiceBanner(false);
  PaintWorld(openModel.unlockContinent ? openModel.unlockContinent->continent : nullptr);
  ShowContinentProgress(openModel);
  const bool isTaken = playerCountry && World().LocalPlayer().Owns(playerCountry);
  const float progress = isTaken ? 1 : WorldV3PersistenceController().CurrentCountryProgress();
  sights->ShowFilling(playerCountry, openModel.openType == WorldV3WorldOpenTypes::Choose ? 0 : progress);
  if (playerCountry) sights->PutBall(*playerCountry);
  if (openModel.IsChoice()) {
    StartRoutine(Choose(playerCountry, openModel));
  } else {
    Browse(playerCountry, openModel);
  }
}

void WorldV3MapView::PaintWorld(const WorldV3ContinentModel* shownAsLocked) {
  using Land = WorldV3MapSights::Land;
  const auto continents = Continents();
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    const WorldV3PlayerModel* const owner = World().GetCountryOwner(*country);
    const bool isOpen = !continents || continents->IsCountryUnlocked(*country);
    const bool isLocked = !isOpen || (shownAsLocked && country->Continent == shownAsLocked);
    const Land land = owner && owner->isLocalPlayer ? Land::Own
                      : isLocked                    ? Land::Locked
                      : owner                       ? Land::Rival
                                                    : Land::Free;
    sights->Paint(*country, land, owner);
  }
  sights->FinishPainting();
}

void WorldV3MapView::Browse(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel) {
  const auto quests = WorldV3QuestController::Instance();
  const WorldV3CountryModel* const quest = quests ? quests->PlayableCountry() : nullptr;
  const WorldV3CountryModel* const middle = openModel.wasQuestFailed && quest ? quest : playerCountry;
  camera->ResetBoundaries();
  if (middle) Frame(*middle);
  if (quest && !World().GetCountryOwner(*quest)) sights->ShowQuest(*quest);
  const WorldV3Countries own(World().LocalPlayer().countries.begin(), World().LocalPlayer().countries.end());
  if (openModel.openType == WorldV3WorldOpenTypes::RewardForLastQuest && !own.empty()) {
    StartRoutine(Reward(own.back(), openModel));
    return;
  }
  ShowOwners(false);
  ShowProgress(playerCountry);
  ShowControls(true);
}

void WorldV3MapView::ShowProgress(const WorldV3CountryModel* filling) {
  const WorldV3PlayerModel& player = World().LocalPlayer();
  if (!filling || player.Owns(filling)) return;
  sights->ShowProgress(*filling, WorldV3PersistenceController().CurrentCountryProgress(), player.isInLead);
}

void WorldV3MapView::ShowOwners(bool popUp) {
  const auto continents = Continents();
  const std::string filling = WorldV3PersistenceController().CurrentCountryCode();  // has its own mark
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    const WorldV3PlayerModel* const owner = World().GetCountryOwner(*country);
    if (owner && owner->isLocalPlayer) {
      sights->ShowOwn(*country, popUp);
    } else if (continents && !continents->IsCountryUnlocked(*country)) {
      sights->ShowFlag(*country, false);
    } else if (owner) {
      const auto isOpen = [&](const WorldV3CountryRef& one) {
        return !continents || continents->IsCountryUnlocked(*one.model);
      };
      const auto last = std::ranges::find_if(owner->countries.rbegin(), owner->countries.rend(), isOpen);
      sights->ShowRival(*country, *owner, *last == country);
    } else if (country->code != filling) {
      sights->ShowFlag(*country, true);
    }
  }
}

// Of those that cannot be chosen now.
void WorldV3MapView::ShowFlags(const WorldV3CountryModel* taken, const WorldV3WorldOpenModel& openModel) {
  const WorldV3ContinentModel* const opens = openModel.unlockContinent ? openModel.unlockContinent->continent : nullptr;
  const auto continents = Continents();
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country == taken || std::ranges::find(choosablePlayerCountries_, country) != choosablePlayerCountries_.end())
      continue;
    const bool isOpen = !continents || continents->IsCountryUnlocked(*country);
    sights->ShowFlag(*country, isOpen && (!opens || country->Continent != opens));
  }
}

void WorldV3MapView::Frame(const WorldV3CountryModel& country) {
  constexpr float most = 90;           // of a large country, to each side
  constexpr float neighbourhood = 75;  // how far away a neighbour can be
  constexpr std::size_t neighbours = 4;
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(country);
  WorldV3Outlines::Box box;
  if (outline) box = outline->MainBox();
  box.Add(MiddleOf(country));
  const Vec2 middle = box.Middle(), half = box.Size() * 0.5f;
  const Vec2 reach = {std::min(half.x, most), std::min(half.y, most)};
  std::vector<Vec2> points = {middle - reach, middle + reach};
  for (const WorldV3NearestCountryModel& near : country.nearestCountries) {
    const Vec2 place = MiddleOf(*near.countryModel);
    if (points.size() < 2 + 2 * neighbours && near.countryModel->IsActive() && !near.countryModel->isTiny &&
        (place - middle).Length() < neighbourhood) {
      points.push_back(place);
      points.push_back(middle + (middle - place) * 0.5f);  // so that an island far out is not at the edge
    }
  }
  WorldV3Outlines::Box all;
  all.Add(points);
  constexpr float flag = 0.25f;  // below a small country
  if (reach.y < all.Size().y / 4) points.push_back({middle.x, middle.y - reach.y - flag * all.Size().y});
  camera->FocusCameraOnPoints(points, aroundCountry);
}

void WorldV3MapView::ShowControls(bool isShown) {
  sights->ShowControls(isShown);
  sights->ShowBubbles(isShown ? WorldV3MapSights::Bubbles::All : WorldV3MapSights::Bubbles::None);
  camera->SetMobileTouchEnabled(isShown);
}

// Before a country has been shown as taken, it does not count.
void WorldV3MapView::ShowContinentProgress(const WorldV3WorldOpenModel& openModel) {
  const auto continents = Continents();
  if (!continents) return;
  if (const auto& unlock = openModel.unlockContinent) {
    return sights->ShowContinent(unlock->continent, unlock->targetCount - 1, unlock->targetCount);
  }
  const bool isNew = openModel.openType == WorldV3WorldOpenTypes::Choose ||
                     openModel.openType == WorldV3WorldOpenTypes::RewardForLastQuest;
  const int count = std::max(continents->GetCurrentCountryCount() - (isNew ? 1 : 0), 0);
  sights->ShowContinent(continents->GetNextUnlockableContinent(), count, continents->GetTargetCountryCount());
}

// ---- what the player sees first ----

Routine WorldV3MapView::Choose(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel) {
  choosablePlayerCountries_ = World().GetPickableCountries(false, true);
  if (choosablePlayerCountries_.size() > mostChoices) choosablePlayerCountries_.resize(mostChoices);
  ShowControls(false);
  aroundChosen_ = AroundChoice(taken);
  camera->SetIncreasedCameraMaxZoom();
  camera->FocusCameraOnPoints(aroundChosen_, aroundChoice);
  ShowFlags(taken, openModel);
  if (taken && openModel.openType == WorldV3WorldOpenTypes::Choose) {
    co_await PlayCountryUnlockAnimation(taken);
    co_await PlayContinentProgress(taken, openModel);
    co_await Seconds(Continents() ? 0.3 : 1);
    sights->ToggleContinent(false);
  }
  int index = 0;
  for (const WorldV3CountryModel* country : choosablePlayerCountries_) {
    sights->ShowPick(*country, World().GetCountryOwner(*country), index++);
  }
  sights->ShowChoiceBanner(true);
  sights->ShowBubbles(WorldV3MapSights::Bubbles::Ball);
  camera->SetMobileTouchEnabled(true);
  co_await KeepChoiceInSight();
}

// Over the date line is near, but not here. Where all are over there, the map shows them, and not where one comes from.
std::vector<Vec2> WorldV3MapView::AroundChoice(const WorldV3CountryModel* taken) const {
  constexpr float otherEnd = 540;  // of the map
  std::vector<Vec2> points;
  const auto addNear = [&] {
    for (const WorldV3CountryModel* country : choosablePlayerCountries_) {
      const Vec2 place = MiddleOf(*country);
      if (points.empty() || std::abs(place.x - points.front().x) < otherEnd) points.push_back(place);
    }
  };
  if (taken) points.push_back(MiddleOf(*taken));
  addNear();
  if (taken && points.size() == 1) {
    points.clear();
    addNear();
  }
  return points;
}

// Who has looked round until nothing is left to choose from is led back.
Routine WorldV3MapView::KeepChoiceInSight() {
  constexpr double patience = 1;
  double lost = 0;
  while (!choosablePlayerCountries_.empty()) {
    const bool isLooking = Pointer::IsHeld() || camera->IsAnimating() || IsChoiceInSight();
    lost = isLooking ? 0 : lost + Clock::FrameTime();
    if (lost >= patience) LookAtChoice();
    co_await NextFrame();
  }
}

bool WorldV3MapView::IsChoiceInSight() const {
  return std::ranges::any_of(choosablePlayerCountries_, [this](const WorldV3CountryModel* country) {
    constexpr float edge = 0.05f, banner = 0.75f;
    const Vec2 place = MiddleOf(*country), screen = Window::Size();
    const Vec3 seen = camera->Get<Camera>()->ToScreen({place.x, place.y, 0});
    const Vec2 part{seen.x / screen.x, seen.y / screen.y};
    return seen.z > 0 && part.x > edge && part.x < 1 - edge && part.y > edge && part.y < banner;
  });
}

void WorldV3MapView::LookAtChoice() { camera->FlyToPoints(aroundChosen_, aroundChoice); }

Routine WorldV3MapView::Reward(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel) {
  ShowControls(false);
  Frame(*taken);
  sights->ShowFilling(taken, 0);
  co_await PlayCountryUnlockAnimation(taken);
  co_await PlayContinentProgress(taken, openModel);
  ShowOwners(true);
  const WorldV3PersistenceController stored;
  const WorldV3CountryModel* const filling = WorldV3Atlas::Find(stored.CurrentCountryCode());
  sights->ShowFilling(filling, stored.CurrentCountryProgress());
  ShowProgress(filling);
  ShowControls(true);
}

Routine WorldV3MapView::PlayCountryUnlockAnimation(const WorldV3CountryModel* country) {
  constexpr float filling = 0.7f;
  co_await Seconds(0.4);
  WorldV3HapticsController::PlayFillHaptics(this, filling);
  co_await Change(0, 1, filling, [this](double filled) { sights->SetFilling(static_cast<float>(filled), 0); })
      .Play(this)
      .Ended();
  const auto flash = [this](double strength) { sights->SetFilling(1, static_cast<float>(strength)); };
  Sequence().Then(Change(0, 1, 0.2f, flash)).Pause(0.05f).Then(Change(1, 0, 0.3f, flash)).Play(this);
  sights->Celebrate(*country);
  camera->PlayShakeAnimation();
  WorldV3HapticsController::PlayHighlight();
  co_await Seconds(1);
}

Routine WorldV3MapView::PlayContinentProgress(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel) {
  const auto continents = Continents();
  if (!continents) co_return;
  const auto& unlock = openModel.unlockContinent;
  co_await sights->CountNewCountry(*taken, unlock ? unlock->currentCount : continents->GetCurrentCountryCount());
  if (!unlock) co_return;
  co_await Seconds(0.3);
  co_await PlayContinentUnlock(*unlock);
}

// Seen from far above, it lights up.
Routine WorldV3MapView::PlayContinentUnlock(WorldV3PendingContinentUnlockModel unlock) {
  co_await sights->CompleteContinent();
  co_await Seconds(0.2);
  std::vector<Vec2> points;
  for (const WorldV3CountryModel* country : unlock.continent->Countries()) points.push_back(MiddleOf(*country));
  co_await camera->ZoomOutToOverview(points, aroundChoice);
  sights->GlowAround(unlock.continent);
  co_await Seconds(0.8);
  co_await LightUp(unlock.continent);
  sights->GlowAround(nullptr);
  sights->ToggleContinent(false);
  sights->ShowContinentUnlocked(unlock.continent);
  WorldV3HapticsController::PlayHighlight();
  co_await Seconds(3);
  sights->ShowContinentUnlocked(nullptr);
  ShowContinentProgress({});
  sights->ToggleContinent(true);
  co_await camera->ZoomBackIn();
}

// Its countries, one after another from the middle outwards.
Routine WorldV3MapView::LightUp(const WorldV3ContinentModel* continent) {
  constexpr double oneAfterAnother = 0.05, rest = 0.4;
  WorldV3Countries countries = continent->Countries();
  const Vec2 center = continent->Middle();
  std::ranges::sort(countries, {}, [center](const WorldV3CountryModel* country) {
    return WayOnGlobe(center, country->position).Length();
  });
  for (const WorldV3CountryModel* country : countries) {
    const WorldV3PlayerModel* const owner = World().GetCountryOwner(*country);
    sights->Paint(*country, owner ? WorldV3MapSights::Land::Rival : WorldV3MapSights::Land::Free, owner);
    sights->FinishPainting();
    if (!owner && std::ranges::find(choosablePlayerCountries_, country) == choosablePlayerCountries_.end()) {
      sights->ShowFlag(*country, true);
    }
    co_await Seconds(oneAfterAnother);
  }
  co_await Seconds(rest);
}

void WorldV3MapView::HidePickIndicatorsExceptFor(const WorldV3CountryModel& country) {
  StopRoutines();  // the choice is over
  for (const WorldV3CountryModel* other : choosablePlayerCountries_) {
    if (other != &country) sights->HidePick(*other);
  }
  sights->ShowChoiceBanner(false);
  sights->ShowBubbles(WorldV3MapSights::Bubbles::None);
}

}  // namespace game
