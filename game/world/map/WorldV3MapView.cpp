#include "game/world/map/WorldV3MapView.h"

#include "base/Log.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/map/WorldV3BubbleIndicatorViews.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3ContinentMapView.h"
#include "game/world/map/WorldV3HapticsController.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3PlayerSkinView.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3PersistenceController.h"

namespace game {

namespace {
constexpr std::size_t mostChoices = 3;
constexpr float otherEnd = 540;  // countries that are so far apart on the map may be neighbours across the date line

WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }
Vec2 MiddleOf(const WorldV3CountryModel& country) { return WorldV3Outlines::OnMap(country.position); }

// Returns the countries that the player can take next, the best ones first. With `prefersLarge`, leaves out tiny
// countries, which are hard to see and to tap. If there are fewer than two others nearby, searches further away. If the
// whole open world has fewer than two others, the tiny ones follow them.
WorldV3Countries FindChoice(bool prefersLarge) {
  constexpr std::size_t least = 2;
  const bool excludesLocked = static_cast<bool>(WorldV3ContinentSegmentationController::IfActive());
  const WorldV3Countries nearest = World().GetPickableCountries(false, excludesLocked);
  if (!prefersLarge) return nearest;
  WorldV3Countries choice = nearest;
  std::erase_if(choice, [](const WorldV3CountryModel* country) { return country->isTiny; });
  if (choice.size() >= least) return choice;
  choice = World().LocalPlayer().GetPickableCountries(false, excludesLocked, false, true);
  if (choice.size() >= least) return choice;
  for (const WorldV3CountryModel* country : nearest) {
    if (std::ranges::find(choice, country) == choice.end()) choice.push_back(country);
  }
  return choice;
}
}  // namespace

// ---- countries ----

const std::vector<std::unique_ptr<WorldV3CountryView>>& WorldV3MapView::AllCountries() {
  if (countries_.empty()) {
    for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
      countries_.push_back(std::make_unique<WorldV3CountryView>(*country, *sights));
    }
  }
  return countries_;
}
WorldV3CountryView* WorldV3MapView::GetCountryView(const WorldV3CountryModel* country) {
  const auto found =
      std::ranges::find_if(AllCountries(), [&](const auto& one) { return &one->CountryModel() == country; });
  return found == countries_.end() ? nullptr : found->get();
}

void WorldV3MapView::Clear() {
  choosablePlayerCountries_.clear();
  shownQuest_ = nullptr;
  for (const auto& country : AllCountries()) country->Clear();
  sights->ClearMarks();
  playerSkinView->SetEnabled(false);
}

// ---- drawing ----

void WorldV3MapView::UpdateView(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel) {
  playing_.Stop();
  Clear();
  chooseCountryToFillPanel->Object().SetActive(false);
  continentMapView->WorldOpenModel = openModel;
  continentMapView->UpdateView();
  UpdateOwners();
  const bool isTaken = playerCountry && World().LocalPlayer().Owns(playerCountry);
  const float progress = isTaken ? 1 : WorldV3PersistenceController().CurrentCountryProgress();
  const bool fillsAgain = openModel.openType == WorldV3WorldOpenTypes::Choose && !shrinksTaken;
  sights->ShowFilling(playerCountry, fillsAgain ? 0 : progress);
  if (const WorldV3CountryView* const view = GetCountryView(playerCountry)) playerSkinView->SetCountry(*view);
  playerSkinView->SetCrownEnabled(World().LocalPlayer().isInLead);
  if (openModel.IsChoice()) {
    UpdateViewForChoose(playerCountry, openModel.openType == WorldV3WorldOpenTypes::Choose);
  } else {
    UpdateViewForOther(playerCountry, openModel);
  }
}

void WorldV3MapView::UpdateOwners() {
  for (const WorldV3PlayerModel* player : World().AllPlayers()) {
    for (const WorldV3CountryRef& country : player->countries) {
      if (WorldV3CountryView* const view = GetCountryView(country)) {
        view->SetOwner(player);
      } else {
        LogWarning("[WorldV3MapView] Player with ID {} has a country that has no view\r\nCountry:{}", player->id,
                   country->code);
      }
    }
  }
  sights->FinishPainting();
}

// Returns the country that the player has won in the last quest, or null. If the player owns the country of the current
// quest, it is this country, even if the player has regained another country since. Otherwise, the next quest has
// already begun, and the won country is the player's latest one.
static const WorldV3CountryModel* WonByQuest() {
  const WorldV3PlayerModel& player = World().LocalPlayer();
  const auto quests = WorldV3QuestController::Instance();
  const WorldV3ActiveQuestModel* const quest = quests ? quests->GetCurrentQuest() : nullptr;
  if (!quest || player.countries.empty()) return nullptr;
  return player.Owns(quest->country) ? quest->country.model : player.countries.back().model;
}

void WorldV3MapView::UpdateViewForOther(const WorldV3CountryModel* playerCountry,
                                        const WorldV3WorldOpenModel& openModel) {
  const WorldV3CountryView* const quest = GetCountryView(WorldV3QuestController::QuestCountry());
  const WorldV3CountryModel* const middle = openModel.wasQuestFailed && quest ? &quest->CountryModel() : playerCountry;
  camera->ResetBoundaries();
  if (middle) camera->FocusCameraOnPoints(Around(*middle, quest ? &quest->CountryModel() : nullptr), aroundCountry);
  UpdateQuest();
  const WorldV3CountryModel* const won =
      openModel.openType == WorldV3WorldOpenTypes::RewardForLastQuest ? WonByQuest() : nullptr;
  if (won) {
    Play(Reward(GetCountryView(won)));
    return;
  }
  ShowOwners(true);
  ShowProgress(playerCountry);
  ToggleUI(true);
}

void WorldV3MapView::UpdateQuest() {
  const WorldV3CountryModel* const country = WorldV3QuestController::QuestCountry();
  if (std::exchange(shownQuest_, country) == country || !country) return;
  if (WorldV3CountryView* const view = GetCountryView(country)) {
    questBubbleIndicatorView->SetTarget(
        view->ShowQuestIndicator(*WorldV3QuestController::Instance()->GetCurrentQuest()));
  }
}

void WorldV3MapView::ShowProgress(const WorldV3CountryModel* filling) {
  if (!filling || World().LocalPlayer().Owns(filling)) return;
  sights->ShowProgress(*filling, WorldV3PersistenceController().CurrentCountryProgress());
}

// ---- marks ----

void WorldV3MapView::ShowIndicatorsForCountry(WorldV3CountryView& country, bool instantly) {
  if (!country.Owner() || !country.Owner()->isLocalPlayer) return country.SetProfilePictureEnabled(true);
  country.ShowUpgradeIndicator(World().GetCountryUpgradeState(country.CountryModel()));
  if (instantly) return;
  country.SetUpgradeIndicatorVisible(false, true);
  country.SetUpgradeIndicatorVisible(true, false);
}

void WorldV3MapView::ShowOwners(bool instantly) {
  const std::string filling =
      WorldV3PersistenceController().CurrentCountryCode();  // this country has a mark of its own
  for (const auto& country : AllCountries()) {
    const WorldV3CountryModel& model = country->CountryModel();
    const bool isOwn = country->Owner() && country->Owner()->isLocalPlayer;
    const bool isOpen = !country->IsLockedAsContinent();
    if (isOwn || (country->Owner() && isOpen)) ShowIndicatorsForCountry(*country, instantly);
    if (!isOwn && (country->Owner() || model.code != filling)) sights->ShowFlag(model, isOpen);
  }
}

// Shows pale flags on all countries that cannot be chosen now, so that they do not look like a choice.
void WorldV3MapView::ShowOtherFlags(const WorldV3CountryModel* taken) {
  for (const auto& country : AllCountries()) {
    const WorldV3CountryModel& model = country->CountryModel();
    if (&model == taken || std::ranges::find(choosablePlayerCountries_, &model) != choosablePlayerCountries_.end()) {
      continue;
    }
    sights->ShowFlag(model, false);
  }
}

void WorldV3MapView::LightUp(WorldV3CountryView& country) {
  country.SetLockedAsContinent(false);
  sights->FinishPainting();
  const WorldV3CountryModel& model = country.CountryModel();
  const bool isOwn = country.Owner() && country.Owner()->isLocalPlayer;
  if (!isOwn && std::ranges::find(choosablePlayerCountries_, &model) == choosablePlayerCountries_.end()) {
    sights->ShowFlag(model, true);
  }
}

// Shows the country among its neighbours, together with the country of the quest.
std::vector<Vec2> WorldV3MapView::Around(const WorldV3CountryModel& country, const WorldV3CountryModel* quest) {
  constexpr float most = 90;           // of a large country, only this distance to each side of its middle is shown
  constexpr float neighbourhood = 75;  // greatest distance of a neighbour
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
      points.push_back(middle + (middle - place) * 0.5f);  // keeps a remote island away from the edge
    }
  }
  constexpr float beyond = 1.15f;  // keeps the flag of the quest away from the edge
  constexpr float behind = 0.5f;   // keeps the country itself near the middle
  const Vec2 toQuest = quest ? MiddleOf(*quest) - middle : Vec2();
  if (quest && std::abs(toQuest.x) < otherEnd) {
    points.push_back(middle + toQuest * beyond);
    points.push_back(middle - toQuest * behind);
  }
  WorldV3Outlines::Box all;
  all.Add(points);
  constexpr float flag = 0.25f;  // room for the flag below a small country, as a fraction of the visible height
  if (reach.y < all.Size().y / 4) points.push_back({middle.x, middle.y - reach.y - flag * all.Size().y});
  return points;
}

// ---- interface ----

void WorldV3MapView::ToggleUI(bool isShown) {
  footerContainer->SetActive(isShown);
  SetBubblesEnabled(isShown, isShown);
  camera->SetMobileTouchEnabled(isShown);
  continentMapView->ShowHud();
}
void WorldV3MapView::SetBubblesEnabled(bool player, bool quest) {
  playerBubbleIndicatorView->SetEnabled(player);
  questBubbleIndicatorView->SetEnabled(quest);
}
void WorldV3MapView::ShowUIAnimated() {
  ToggleUI(true);
  PanelsEnter.Raise();
}
void WorldV3MapView::ShowUIAndCountryIndicatorsAnimated() {
  ShowUIAnimated();
  ShowOwners(false);
}

// ---- choosing a country ----

void WorldV3MapView::UpdateViewForChoose(const WorldV3CountryModel* playerCountry, bool isFillingCountryUnlocked) {
  choosablePlayerCountries_ = FindChoice(prefersVisibleCountries);
  if (choosablePlayerCountries_.size() > mostChoices) choosablePlayerCountries_.resize(mostChoices);
  ToggleUI(false);
  aroundChosen_ = AroundChoice(playerCountry);
  camera->SetIncreasedCameraMaxZoom();
  const WorldV3CountryView* const taken = isFillingCountryUnlocked ? GetCountryView(playerCountry) : nullptr;
  if (taken && shrinksTaken) {
    ShowLarge(*taken);
  } else {
    camera->FocusCameraOnPoints(aroundChosen_, aroundChoice);
  }
  ShowOtherFlags(playerCountry);
  Play(Choose(GetCountryView(playerCountry), isFillingCountryUnlocked));
}

Routine WorldV3MapView::Choose(WorldV3CountryView* taken, bool isFillingCountryUnlocked) {
  if (taken && isFillingCountryUnlocked) {
    co_await ShowTaken(taken, aroundChosen_, aroundChoice);
    co_await continentMapView->TryPlayContinentProgressAndUnlockAnimation(taken, true);
    if (!shrinksTaken) {
      if (!WorldV3ContinentSegmentationController::IfActive()) co_await Seconds(1);
      LookAtChoice();
      co_await Until([this] { return !camera->IsAnimating(); });
    }
    const bool hasLitUp = continentMapView->WorldOpenModel.unlockContinent.has_value();
    if (hasLitUp) ShowOtherFlags(&taken->CountryModel());
  }
  BeforeChoice.Raise();
  if (isLogOpen) co_await Until([this] { return !isLogOpen; });
  ShowChoosableCountriesPickIndicators();
  choiceGuard_.Begin(TapGuard::unexpected);
  chooseCountryToFillPanel->Object().SetActive(true);
  FinishTweens(chooseCountryToFillPanel->Place());  // restores the original scale
  chooseCountryToFillPanel->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);
  SetBubblesEnabled(true, false);
  camera->SetMobileTouchEnabled(true);
  co_await KeepChoiceInSight();
}

void WorldV3MapView::ShowChoosableCountriesPickIndicators() {
  int index = 0;
  for (const WorldV3CountryModel* country : choosablePlayerCountries_) {
    if (WorldV3CountryView* const view = GetCountryView(country)) view->ShowPickIndicator(index++);
  }
}

// Returns places around the taken country and those of the countries to choose. Leaves out choices across the date
// line, which are far away on the map. If all choices are across the date line, leaves out the taken country instead.
std::vector<Vec2> WorldV3MapView::AroundChoice(const WorldV3CountryModel* taken) {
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
  } else if (const WorldV3CountryView* const view = GetCountryView(taken)) {
    constexpr float most = 16;  // to each side: keeps the camera from coming closer to a country with small neighbours
    const WorldV3Outlines::Box land = view->Bounds();
    const Vec2 middle = land.Middle(), half = land.Size() * 0.5f;
    const Vec2 reach = {std::min(half.x, most), std::min(half.y, most)};
    points.insert(points.end(), {middle - reach, middle + reach});
  }
  return points;
}

// Flies back when no country to choose is visible any more, or the screen has changed its size.
Routine WorldV3MapView::KeepChoiceInSight() {
  constexpr double patience = 1;
  double lost = 0;
  Vec2 screen = Window::Size();
  while (!choosablePlayerCountries_.empty()) {
    choiceGuard_.Update();
    const bool isLooking = Pointer::IsHeld() || camera->IsAnimating() || IsChoiceInSight();
    lost = isLooking ? 0 : lost + Clock::FrameTime();
    const Vec2 now = Window::Size();
    const bool isUnfolded = !camera->IsAnimating() && std::exchange(screen, now) != now;
    if (lost >= patience || isUnfolded) LookAtChoice();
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

void WorldV3MapView::HidePickIndicatorsExceptFor(const WorldV3CountryModel& country) {
  playing_.Stop();  // ends the choice
  sights->EndChoice(country);
  for (const WorldV3CountryModel* other : choosablePlayerCountries_) {
    if (other != &country) GetCountryView(other)->HidePickIndicator();
  }
  chooseCountryToFillPanel->Object().SetActive(false);
  SetBubblesEnabled(false, false);
}

// ---- animations ----

// The routine continues while the map is hidden, as tweens do.
void WorldV3MapView::Play(Routine steps) { playing_ = Routines::Start(std::move(steps), this); }

Routine WorldV3MapView::Reward(WorldV3CountryView* taken) {
  ToggleUI(false);
  const bool isContinentNext = continentMapView->WorldOpenModel.unlockContinent.has_value();
  if (!isContinentNext) ShowOwners(true);
  if (taken) {
    const std::vector<Vec2> around = Around(taken->CountryModel());
    shrinksTaken ? ShowLarge(*taken) : void(camera->FocusCameraOnPoints(around, aroundCountry));
    taken->SetUpgradeIndicatorVisible(false, true);
    co_await ShowTaken(taken, around, aroundCountry);
    taken->SetUpgradeIndicatorVisible(true, false);
    co_await continentMapView->TryPlayContinentProgressAndUnlockAnimation(taken, false);
  }
  const WorldV3PersistenceController stored;
  const WorldV3CountryModel* const filling = stored.CurrentCountry();
  sights->ShowFilling(filling, stored.CurrentCountryProgress());
  ShowProgress(filling);
  isContinentNext ? ShowUIAndCountryIndicatorsAnimated() : ShowUIAnimated();
}

void WorldV3MapView::ShowLarge(const WorldV3CountryView& taken) {
  sights->ShowFilling(&taken.CountryModel(), 1);
  const WorldV3Outlines::Box land = taken.Bounds();
  camera->FocusCameraOnPoints({land.from, land.to}, aroundTaken);
}

Routine WorldV3MapView::ShowTaken(WorldV3CountryView* taken, std::vector<Vec2> around,
                                  WorldV3CameraController::Margins margins) {
  if (!shrinksTaken) co_return co_await PlayCountryUnlockAnimation(taken);
  constexpr float rest = 0.4f;  // the last screen is still fading out
  co_await Seconds(rest);
  camera->FlyToPoints(around, margins, 1, Ease::InOutCubic);
  co_await Until([this] { return !camera->IsAnimating(); });
  taken->Flash();
  camera->PlayShakeAnimation();
  WorldV3HapticsController::PlayHighlight();
  co_await Seconds(0.4);
}

Routine WorldV3MapView::PlayCountryUnlockAnimation(WorldV3CountryView* country) {
  country->PrepareFillAnimation();
  co_await Seconds(0.4);
  co_await country->PlayFillAnimation(0, 1);
  Celebrate(*country);
  camera->PlayShakeAnimation();
  WorldV3HapticsController::PlayHighlight();
  co_await Seconds(1);
}

void WorldV3MapView::Celebrate(const WorldV3CountryView& country) {
  if (confettiBurstCountOriginal_ == 0) confettiBurstCountOriginal_ = confetti->count;
  const float perUnit = 1 / confetti->Place().Scale().x;  // in local units
  const float large = std::max(country.Bounds().Size().Length() * perUnit - 1, 0.0f) * confettiBurstCountMultiplier;
  confetti->count = RoundToInt(confettiBurstCountOriginal_ * (1.0 + std::min(large, 3.0f)));
  Rect& area = confetti->Area();
  const Camera& eye = *camera->Get<Camera>();
  const Vec2 middle = PointOnCanvas(eye, country.GetCenterPosition());
  const WorldV3Outlines::Box land = country.Bounds();
  const Vec2 from = PointOnCanvas(eye, {land.from.x, land.from.y, 0}),
             to = PointOnCanvas(eye, {land.to.x, land.to.y, 0});
  confetti->reach = (to - from) * (0.35f * perUnit);  // smaller than the country's box, whose corners are sea
  area.SetPosition(PositionAt(area, middle));
  confetti->Play();
}

}  // namespace game
