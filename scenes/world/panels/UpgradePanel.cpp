/*
 * Shows one of the player's countries with its yield and upgrade level, and sells the next level.
 * SetState or ShowBySwipe chooses the country, and UpdateView then reads its level from the
 * simulation and its limits from the economy. Arrows and swipes only raise NavigateClick with -1
 * or 1; the listener picks the neighbour and can answer with ShowBySwipe. Slides of the panel
 * belong to its Rect, so each new one first stops the one before it.
 */
#include "scenes/world/panels/UpgradePanel.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/parts/vibration/HapticController.h"
#include "game/save/CurrencyManager.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "scenes/kit/Say.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
// The panel is 430 high, so at -520 its top is at -90, below the edge of the screen. 1300 to the
// side puts the near edge of the 1000 wide panel 800 from the middle.
constexpr float shownY = 40, hiddenY = -520, beside = 1300;
constexpr int levels = WorldV3EconomyController::maxCountryUpgradeCount;
const Color earned = Color::Hex("FFB21E"), open = Color::Hex("D9D0F2");

std::string PerHour(int coins) { return Format("+{} {}", coins, Say("PER_HOUR")); }
}  // namespace

void WorldV3UpgradePipView::SetFilled(bool isFilled, bool instantly) {
  FinishTweens(fill->Place());
  FinishTweens(fill);
  // Only a pip that is being filled can be animated; emptying takes effect at once. Running tweens
  // were finished above, so they can't overwrite this colour.
  if (!isFilled || instantly) return fill->SetColor(isFilled ? earned : open);
  fill->ColorTo(earned, 0.3f).Play(fill);
  fill->Place().SetScale(1.5f);
  fill->Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack).Play(this);
}

void WorldV3UpgradePanelView::OnCreated() {
  Object().SetActive(isShowing_);  // the scene may have left it active
  // A new gem balance can change whether the upgrade is possible. A hidden panel skips this.
  CurrencyManager::GemChanged.Add(this, [this](int) {
    if (isShowing_) UpdateView(false);
  });
  upgradeButton->Clicked.Add(this, &WorldV3UpgradePanelView::OnUpgradeClicked);
  leftButton->Clicked.Add(this, [this] { NavigateClick.Raise(-1); });
  rightButton->Clicked.Add(this, [this] { NavigateClick.Raise(1); });
  closeButton->Clicked.Add(this, [this] { CloseClick.Raise(); });
  ground->Pressed.Add(this, [this](Vec2 point) { pressed_ = point; });
  ground->Released.Add(this, [this](Vec2 point) {
    constexpr float swipe = 90;
    const float way = point.x - pressed_.x;
    // A finger that goes from x = 600 to 480 has moved by -120, which asks for the next country.
    // Less than 90 either way counts as no swipe, and vertical movement is ignored.
    if (std::abs(way) >= swipe) NavigateClick.Raise(way < 0 ? 1 : -1);
  });
}

void WorldV3UpgradePanelView::SetEnabled(bool isEnabled, bool instantly) {
  // Asking for the current state again does nothing, so a running slide isn't restarted.
  if (std::exchange(isShowing_, isEnabled) == isEnabled) return;
  Rect& panel = *Get<Rect>();
  StopTweens(panel);
  if (isEnabled) {
    Object().SetActive(true);
    // Sets x as well, since a swipe that was cut short may have left the panel beside the screen.
    panel.SetPosition({0, instantly ? shownY : hiddenY});
    if (!instantly) panel.MoveTo({0, shownY}, 0.12f).Play(panel);
  } else if (instantly) {
    Object().SetActive(false);
  } else {
    // The object stays active until it has slid out. Enabling the panel meanwhile stops this
    // sequence, and with it the deactivation.
    Sequence().Then(panel.MoveTo({0, hiddenY}, 0.15f)).Call([this] { Object().SetActive(false); }).Play(panel);
  }
}

// Shows the first `count` pips. 0 hides them all, and a count above their number shows them all.
void WorldV3UpgradePanelView::SetPipCount(int count) {
  for (std::size_t i = 0; i < pips.size(); ++i) pips[i]->Object().SetActive(static_cast<int>(i) < count);
}
void WorldV3UpgradePanelView::SetState(const WorldV3CountryModel& country) {
  // Only the address is kept, so the country must outlive its display here.
  country_ = &country;
  UpdateView(false);
}

// For direction 1 the panel leaves to -1300, jumps to 1300 and slides back to 0. The country is
// captured by reference and must still exist after the first 0.15 seconds. If another swipe comes
// before that, this country is skipped.
void WorldV3UpgradePanelView::ShowBySwipe(const WorldV3CountryModel& country, int direction) {
  Rect& panel = *Get<Rect>();
  StopTweens(panel);
  upgradableState->Guard();  // the button that costs gems moves below the player's finger
  const float side = beside * static_cast<float>(direction);
  Sequence()
      .Then(panel.MoveTo({-side, shownY}, 0.15f))
      .Call([this, &panel, &country, side] {
        // Position and content change while the panel is out of sight, so the player doesn't see
        // the jump.
        panel.SetPosition({side, shownY});
        SetState(country);
      })
      .Then(panel.MoveTo({0, shownY}, 0.15f))
      .Play(panel);
}

void WorldV3UpgradePanelView::UpdateView(bool upgraded) {
  const auto world = WorldV3SimulationController::Instance();
  const auto economy = WorldV3EconomyController::Instance();
  if (!country_ || !world || !economy) return;
  const int level = world->GetCountryUpgradeState(*country_).upgradeLevel;
  const bool isComplete = economy->IsCompleted(*country_);
  countryFlag->SetSprite(country_->Flag());
  countryTitle->SetText(country_->Title());
  currentYield->SetText(PerHour(WorldV3EconomyController::GetPerCountryYield(level)));
  upgradableState->Object().SetActive(!isComplete);
  completedState->Object().SetActive(isComplete);
  upgradeYield->SetText(PerHour(WorldV3EconomyController::GetPerCountryYield(level + 1)));
  upgradeButton->SetInteractable(economy->CanUpgrade(*country_));
  for (std::size_t i = 0; i < pips.size(); ++i) {
    const int pip = static_cast<int>(i);
    // Level 0 already fills one pip. After an upgrade to level 2, pips 0 to 2 are filled and only
    // pip 2 is animated; without an upgrade none is.
    pips[i]->SetFilled(pip <= level, !upgraded || pip != level);
  }
  // With a single country there is nothing to navigate to.
  const bool hasOthers = world->LocalPlayer().countries.size() > 1;
  leftButton->Object().SetActive(hasOthers);
  rightButton->Object().SetActive(hasOthers);
}

void WorldV3UpgradePanelView::OnUpgradeClicked() {
  const auto economy = WorldV3EconomyController::Instance();
  // Checked again at the click, since the button shows only what was true at the last update.
  if (!country_ || !economy || !economy->CanUpgrade(*country_)) return;
  economy->Upgrade(*country_);
  // Must follow Upgrade, because the pip to animate is found from the new level.
  UpdateView(true);
  HapticController::Play(HapticPreset::Medium);
  Get<Sound>()->PlayOnce("REWARD_EARNED");
}

WorldV3UpgradePanelView& AddUpgradePanel(Rect& area) {
  Rect& panel = kit::AddPanel(area, "Country", Layout::Bottom({1000, 430}, shownY), "");
  panel.Object().Add<Sound>();
  WorldV3UpgradePanelView& view = panel.Object().Add<WorldV3UpgradePanelView>();
  // Added before the buttons, so that they lie above it and receive their own touches.
  view.ground = panel.AddChild<TouchArea>("Swipes", Layout::Fill());
  view.countryFlag = AddCountryFlag(panel, Layout::TopLeft({232, 172}, {44, 44}));
  TextStyle name = kit::Left(kit::Plain(72));
  name.smallestSize = 32;
  name.wraps = false;
  view.countryTitle = kit::AddText(panel, "Name", Layout::TopLeft({610, 90}, {312, 36}), name, "", kit::Ink);
  view.currentYield = AddPill(panel, "Yield", Layout::TopLeft({330, 66}, {312, 142}), Hue::Mango, "icons/coin!");
  for (int i = 0; i < levels; ++i) {
    // A step of 62 for a width of 56 leaves gaps of 6: the pips start at 672, 734, 796 and so on.
    // They are stored from left to right, as UpdateView takes the index for the level.
    const Layout place = Layout::TopLeft({56, 30}, {672 + 62 * static_cast<float>(i), 160});
    Picture& pip = kit::AddPicture(panel, "Level", place, "");
    pip.SetRounding(15);
    WorldV3UpgradePipView& pipView = pip.Object().Add<WorldV3UpgradePipView>();
    pipView.fill = pip;
    view.pips.push_back(pipView);
  }
  view.completedState =
      kit::AddPicture(panel, "Completed", Layout::Bottom({104, 104}, 72), "icons/check-mark-button!").Area();
  view.upgradableState = panel.AddChild<GuardedGroup>("Upgradable", Layout::Fill());
  view.upgradableState->seconds = TapGuard::expected;
  // The next yield and the price button are placed in this group, so they vanish together when the
  // country is complete.
  Rect& next = view.upgradableState->Area();
  view.upgradeYield = AddPill(next, "Next yield", Layout::At({0, 0}, {380, 84}, {160, 84}), Hue::Leaf, "icons/coin!");
  const std::string cost = Format("{}", WorldV3EconomyController::upgradeCost);
  view.upgradeButton =
      kit::AddPriceButton(next, "Upgrade", Layout::At({1, 0}, {300, 118}, {146, 66}), "icons/gem-stone", cost);
  view.leftButton =
      kit::AddRoundButton(panel, "Previous", Layout::At({0, 0}, {92, 92}, {40, 78}), Hue::Milk, "glyphs/caret-left");
  view.rightButton =
      kit::AddRoundButton(panel, "Next", Layout::At({1, 0}, {92, 92}, {40, 78}), Hue::Milk, "glyphs/caret-right");
  view.closeButton = kit::AddCloseButton(panel);
  panel.Object().SetActive(false);
  return view;
}

}  // namespace scenes
