/*
 * Shows the list of attacks on the player over the map and plays new attacks before they join it.
 * AnimateNewEntries splits the news into entries to play and entries to list at once; Play shows
 * the former one at a time and hands each to CreateEntry. ShowRows redraws the rows from
 * entryModels_, latest first. While an attack plays, taps on skip and close only set flags that
 * Play reads. RefreshView runs each frame and fits the rows around the golden shield's card.
 * AddActivityLog builds the panel closed; SetEnabled opens it.
 */
#include "scenes/world/panels/ActivityLog.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/ServiceLocator.h"
#include "game/world/rivals/WorldV3GoldenShieldController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "scenes/kit/Say.h"
#include "scenes/world/panels/ActivityLogEntry.h"
#include "scenes/world/panels/AttackScene.h"
#include "scenes/world/panels/PanelPieces.h"
#include "sdk/facade/MorvikTevla.h"

namespace scenes {
using namespace game;

constexpr float gap = 14;  // between rows
constexpr float rowWidth = 792;
constexpr float wordsWidth = 584;                   // beside the golden shield
constexpr float headHeight = 110, footHeight = 52;  // heights of the panel's head and foot

// ---- open and closed ----

void WorldV3ActivityLogPanelView::OnCreated() {
  closeButton->Clicked.Add(this, &WorldV3ActivityLogPanelView::OnCloseClicked);
  skipButton->Clicked.Add(this, &WorldV3ActivityLogPanelView::OnSkipClicked);
  goldenShieldActivationButton->Clicked.Add(this, &WorldV3ActivityLogPanelView::OnGoldenShieldActivationClicked);
  if (rvButton) rvButton->Clicked.Add(this, &WorldV3ActivityLogPanelView::OnRVPressed);
}
// Ends the display of an attack that was interrupted when the panel was hidden.
void WorldV3ActivityLogPanelView::OnEnabled() { StopPlaying(); }
void WorldV3ActivityLogPanelView::OnFrame() { RefreshView(); }

// Playing is stopped on opening as well as on closing. IsShowing has to be asked before SetActive
// changes its answer, so that the screen dissolves only if the panel was open.
void WorldV3ActivityLogPanelView::SetEnabled(bool isEnabled) {
  StopPlaying();
  if (!isEnabled && IsShowing()) Graphics::Dissolve(0.2f);
  Object().SetActive(isEnabled);
  if (!isEnabled) return;
  RefreshView();
  kit::PopIn(*panel);
  Transform& card = goldenShieldPanel->Place();
  StopTweens(card);
  card.SetScale(0);
  card.ScaleTo(1, 0.35f).Delay(0.3f).Ease(Ease::OutBack).Play(goldenShieldPanel);
}
bool WorldV3ActivityLogPanelView::IsShowing() const { return Object().IsActive(); }
void WorldV3ActivityLogPanelView::SetTitle(const std::string& title) { titleText->SetText(title); }

// During an attack this only notes the wish: Play then ends its wait, lists the current entry,
// leaves its loop and raises CloseClick itself.
void WorldV3ActivityLogPanelView::OnCloseClicked() {
  if (isAnimating_) {
    pendingClose_ = true;
  } else {
    CloseClick.Raise();
  }
}
// Also ends the attack on the screen, as a skip does. With nothing playing the flag has no effect,
// since Play clears it before each wait.
void WorldV3ActivityLogPanelView::OnRVPressed() {
  pendingSkip_ = true;
  RvClick.Raise();
}

// ---- entries ----

void WorldV3ActivityLogPanelView::Clear() {
  entryModels_.clear();
  newCount_ = 0;
  ShowRows();
}
void WorldV3ActivityLogPanelView::SetEntries(const Entries& entries) {
  // Entries come oldest first; reversed, index 0 is the top row.
  entryModels_.assign(entries.rbegin(), entries.rend());
  newCount_ = 0;
  ShowRows();
}

// With newCount_ 2 and five entries, rows 0 and 1 are bright and rows 2 to 4 pale. With newCount_
// 0 nothing counts as old, and all five are bright.
void WorldV3ActivityLogPanelView::ShowRows() {
  scroller->SetOffset(0);
  scroller->Show(static_cast<int>(entryModels_.size()), [this](int index, GameObject& row) {
    row.SetName(Format("Cell {}", index));
    // The row may still be sliding from CreateEntry.
    StopTweens(*row.Get<Rect>());
    const auto entry = static_cast<std::size_t>(index);
    row.Get<WorldV3ActivityLogEntryView>()->SetEntry(entryModels_[entry], newCount_ > 0 && entry >= newCount_);
  });
}

void WorldV3ActivityLogPanelView::AnimateNewEntries(const Entries& newEntries, std::size_t most) {
  Entries played = newEntries, listed;
  if (!Object().IsActiveInScene()) std::swap(played, listed);
  // Moves the oldest entry that is no loss to `listed` until the rest fits. With a limit of 5 and
  // seven entries of which only the oldest is a loss, the second and third are listed and five are
  // played. If only losses remain, the loop ends above the limit.
  while (played.size() > std::min(mostPlayed, most)) {
    const auto oldest = std::ranges::find(played, false, &WorldV3AttackLogEntryModel::IsLoss);
    if (oldest == played.end()) break;
    listed.push_back(*oldest);
    played.erase(oldest);
  }
  if (!listed.empty()) {
    entryModels_.insert(entryModels_.begin(), listed.rbegin(), listed.rend());
    newCount_ += listed.size();
    ShowRows();
  }
  // Play takes its entries by value, so they outlive this call while the routine waits.
  if (!played.empty()) StartRoutine(Play(std::move(played)));
}

// Calls can overlap: a later routine waits here until the earlier one has cleared isAnimating_.
Routine WorldV3ActivityLogPanelView::Play(Entries news) {
  while (isAnimating_) co_await NextFrame();  // waits for earlier entries
  isAnimating_ = true;
  pendingClose_ = false;
  skipButton->Object().SetActive(true);
  co_await Seconds(0.1);
  for (const WorldV3AttackLogEntryModel& entry : news) {
    if (pendingClose_) break;
    const double end = Clock::GameTime() + scene->Play(entry);
    // Cleared only now, so that a tap made before this attack began does not skip it.
    pendingSkip_ = false;
    co_await Until([this, end] { return pendingSkip_ || pendingClose_ || Clock::GameTime() >= end; });
    // With showsListBetween false and three attacks, the first two entries are added unseen behind
    // the scene, and only the third slides in. The address tells the last entry apart even from an
    // equal one.
    const bool showsList = showsListBetween || pendingClose_ || &entry == &news.back();
    if (showsList) scene->Hide();
    CreateEntry(entry, showsList);  // added before the list is visible again
    if (showsList) co_await Seconds(0.2);
  }
  skipButton->Object().SetActive(false);
  isAnimating_ = false;
  // Raised last, so that a handler which hides the panel finds the playing already ended.
  if (pendingClose_) CloseClick.Raise();
}

// A stopped Play does not reach its own last lines, so its flag, the scene and the skip button are
// reset here.
void WorldV3ActivityLogPanelView::StopPlaying() {
  StopRoutines();
  isAnimating_ = false;
  scene->Object().SetActive(false);
  skipButton->Object().SetActive(false);
}

// Adds the entry at the top; the other rows make room.
void WorldV3ActivityLogPanelView::CreateEntry(const WorldV3AttackLogEntryModel& entry, bool animate) {
  entryModels_.insert(entryModels_.begin(), entry);
  ++newCount_;
  ShowRows();
  if (!animate) return;
  // After ShowRows each older entry sits one row lower. It starts one row step higher, where it
  // was before, and slides down. Row 0 is the new entry, which has its own entrance.
  for (int i = 1; const Ref<GameObject> row = scroller->RowAt(i); ++i) {
    Rect& moved = *row->Get<Rect>();
    const Vec2 place = moved.Position();
    moved.SetPosition(place + Vec2{0, WorldV3ActivityLogEntryView::height + gap});
    moved.MoveTo(place, WorldV3ActivityLogEntryView::entranceSeconds).Play(moved);
  }
  if (const auto newest = scroller->RowAt(0)) newest->Get<WorldV3ActivityLogEntryView>()->AnimateEntrance();
}

// ---- shields ----

void WorldV3ActivityLogPanelView::OnGoldenShieldActivationClicked() {
  const auto shield = WorldV3GoldenShieldController::Instance();
  if (!shield || !WorldV3GoldenShieldController::CanBuy()) return;
  shield->Buy();
  RefreshView();
  AnimateActivation();
  goldenShieldParticle->Play();
  HapticController::Play(HapticPreset::Success);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
}
void WorldV3ActivityLogPanelView::AnimateActivation() {
  constexpr float seconds = 0.4f;
  // AddActivityLog must have put a Group on the picture.
  const Ref<Group> group = goldenShieldPicture->Get<Group>();
  group->SetAlpha(0);
  group->FadeTo(1, seconds).Play(this);
  goldenShieldPicture->Place().SetScale(6);
  goldenShieldPicture->Place().ScaleTo(1, seconds).Play(this);
}

// Runs each frame, so the remaining time counts down and the buttons follow the state of the game.
// Without a shield controller the card is hidden, and isActive stays false, which keeps
// MissingTime from being called on null.
void WorldV3ActivityLogPanelView::RefreshView() {
  const auto world = WorldV3SimulationController::Instance();
  if (rvButton) {
    rvButton->Object().SetActive(world && world->LocalPlayer().shields < WorldV3PlayerModel::mostShields);
    rvButton->SetInteractable(sdk::MorvikTevla::IsRewardedVideoAvailable());
  }
  const auto shield = WorldV3GoldenShieldController::Instance();
  const bool isActive = shield && shield->IsGoldenShieldActive();
  const bool isOffered = shield && WorldV3GoldenShieldController::IsOffered();
  goldenShieldPanel->Object().SetActive(isOffered);
  // For the panel's height of 1130 the room is 1130 - 110 - 52 = 968; with the card of 236 and a
  // gap, 718 is left for the rows.
  const float room = panel->Size().y - headHeight - footHeight;
  scroller->Area().SetSize({rowWidth, isOffered ? room - goldenShieldPanel->Size().y - gap : room});
  goldenShieldActivationButton->Object().SetActive(!isActive);
  goldenShieldActivationButton->SetInteractable(WorldV3GoldenShieldController::CanBuy());
  goldenShieldText->Area().SetSize({wordsWidth, isActive ? 196.0f : 88.0f});  // above the button
  constexpr int day = 86400;
  // Whole days, rounded down: 172800 seconds give 2.
  const int days = WorldV3GoldenShieldController::goldenShieldDurationSeconds() / day;
  goldenShieldText->SetText(isActive ? Say("GOLDEN_SHIELD_ON", ServiceLocator::TimeSpanToString(shield->MissingTime()))
                                     : Say("GOLDEN_SHIELD_TEXT", std::to_string(days)));
}

WorldV3ActivityLogPanelView& AddActivityLog(Rect& screen) {
  // The cover reaches 400 beyond the screen's edges, which the skip button's offset has to make up
  // for.
  Rect& cover = screen.AddPanel("Activity log", Layout::Fill(-400));
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.6f));
  shade.SetTakesTouches(true);
  WorldV3ActivityLogPanelView& view = cover.Object().Add<WorldV3ActivityLogPanelView>();
  Rect& panel = kit::AddPanel(cover, "Panel", Layout::Center({900, 1130}), Say("YOU_WERE_ATTACKED"), Hue::Coral);
  view.panel = panel;
  // The panel may open by itself, with the video button where the player last tapped.
  panel.Object().Add<GuardedGroup>();
  view.titleText = panel.Object().FindBelow<Label>();
  view.mostPlayed = 5;
  view.showsListBetween = false;
  // The height of 0 is provisional; RefreshView sets it.
  view.scroller = panel.AddChild<ScrollList>("Rows", Layout::Top({rowWidth, 0}, headHeight));
  view.scroller->SetRow(Template::Named("Activity log entry"), WorldV3ActivityLogEntryView::height, gap);
  Rect& shield = kit::AddRow(panel, "Golden shield", Layout::Bottom({rowWidth, 236}, footHeight), Hue::Mango);
  view.goldenShieldPanel = shield;
  // The pivot is in the middle, so the picture shrinks around its centre in AnimateActivation.
  const Layout beginning{{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {94, 0}, {132, 132}};
  view.goldenShieldPicture = kit::AddTile(shield, "Shield", beginning, Hue::Mango, "glyphs/shield");
  view.goldenShieldPicture->Object().Add<Group>();
  view.goldenShieldParticle = shield.AddChild<Confetti>("Burst", beginning);
  view.goldenShieldParticle->count = 40;
  view.goldenShieldParticle->colors = {{Color::Hex("FFE27A"), Color::Hex("F0A51E")}};
  TextStyle text = kit::Left(kit::Note(34));
  text.smallestSize = 20;
  // 792 - 584 - 24 = 184 is where the words begin, clear of the picture, which ends at 94 + 66 =
  // 160.
  const float side = rowWidth - wordsWidth - 24;
  view.goldenShieldText =
      kit::AddText(shield, "Text", Layout::TopLeft({wordsWidth, 88}, {side, 20}), text, "", kit::Ink);
  const Layout place = Layout::At({0, 0}, {wordsWidth, 104}, {side, 14});
  const int price = WorldV3GoldenShieldController::Price();
  view.goldenShieldActivationButton =
      price > 0 ? kit::AddPriceButton(shield, "Protect", place, "icons/gem-stone", std::to_string(price))
                : kit::AddButton(shield, "Protect", place, Hue::Leaf, Say("FREE"));
  view.scene = AddAttackScene(cover);
  // Added after the scene and as large as the panel, so the close button keeps its place at the
  // panel but stays within reach during an attack.
  Rect& overAttack = cover.AddChild<GuardedGroup>("Over the attack", Layout::Center({900, 1130})).Area();
  view.closeButton = kit::AddCloseButton(overAttack);
  // On a screen 1440 high this gives 155 - 135 = 20, and the button of 132 ends 3 below the panel.
  // At 1920 it would be 260, which is capped at 120.
  const float below = (Canvas::ScreenSize().y - 1130) / 2 - 135;  // below the panel, also on tablets
  view.skipButton = kit::AddRoundButton(cover, "Skip", Layout::Bottom({132, 132}, 400 + std::min(below, 120.0f)),
                                        Hue::Milk, "glyphs/caret-right");
  view.skipButton->Object().SetActive(false);
  cover.Object().SetActive(false);
  HoldMapBehind(cover.Object());
  return view;
}

}  // namespace scenes
