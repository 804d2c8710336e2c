#include <algorithm>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/common/config/MissionConfigs.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/missions/LeaveMissionButton.h"
#include "game/run/missions/MissionButton.h"
#include "game/run/missions/MissionLevelEndScreen.h"
#include "game/run/missions/MissionObjectiveScreen.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/missions/MissionsPanel.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// The reward of the mission.
Rect& AddPrizeStage(Rect& panel, float height) { return kit::AddShowcase(panel, Layout::Top({784, height}, 100)); }

// The booster's effect, at the lower edge.
Label& AddEffect(Rect& stage) { return kit::AddText(stage, "Effect", Layout::Bottom({740, 76}, 22), kit::Title(50)); }

// ---- the missions tab ----

constexpr float rowHeight = 230;

MissionButton& AddMission(Rect& panel, float distance) {
  Rect& row = kit::AddRow(panel, "Mission", Layout::Top({820, rowHeight}, distance));
  MissionButton& button = row.Object().Add<MissionButton>();
  const Vec2 left{0, 0.5f}, right{1, 0.5f};

  Rect& open = row.AddPanel("Open", Layout::Fill());
  button.openVisual = open.Object();
  Picture& ground = open.AddChild<Picture>("Ground", Layout::At(left, {172, 172}, {28, 0}));
  ground.SetRounding(40);
  ground.SetMoulded(true);
  button.rewardGround = ground;
  button.missionUIVisual =
      kit::AddPicture(ground.Area(), "Picture", Layout::Center({136, 136}, {0, 12}), "icons/shell!");
  button.reward = kit::AddPicture(open, "Reward", Layout::At({0, 0}, {84, 84}, {20, 12}), "icons/shield!");
  button.rewardQuantity =
      kit::AddText(open, "Quantity", Layout::At({0, 0}, {110, 60}, {98, 18}), kit::Title(54, Hue::Mango));
  const TextStyle words = kit::Left(kit::Lines(46, 30));
  TextStyle name = words, effect = kit::Left(kit::Note());
  name.align.y = 0.25f;  // keeps a short name close to the text below
  effect.wraps = false;
  button.missionName = kit::AddText(open, "Name", Layout::At(left, {320, 110}, {224, 34}), name, "", kit::Ink);
  button.rewardEffect = kit::AddText(open, "Effect", Layout::At(left, {308, 50}, {224, -54}), effect, "", kit::Soft);
  button.playVisual =
      kit::AddButton(open, "Play mission", Layout::At(right, {230, 118}, {30, 0}), Hue::Leaf, Say("PLAY"));
  button.completedVisual =
      kit::AddPicture(open, "Completed", Layout::At(right, {116, 116}, {86, 0}), "icons/check-mark-button!").Object();

  Rect& locked = row.AddPanel("Locked", Layout::Fill());
  button.lockVisual = locked.Object();
  kit::AddPicture(locked, "Lock", Layout::At(left, {120, 120}, {56, 0}), "icons/locked");
  button.lockedText = kit::AddText(locked, "Level", Layout::At(left, {540, 110}, {224, 0}), words, "", kit::Muted);
  return button;
}

void BuildTab(GameObject& object) {
  constexpr int count = 3;
  Rect& screen = kit::AddPopup(object);
  kit::AddBackground(screen);
  Rect& panel = kit::AddPanel(screen, "Missions", Layout::Center({920, 1070}), Say("MISSIONS"));
  MissionsPanel& tab = screen.Object().Add<MissionsPanel>();
  tab.closeButton = kit::AddCloseButton(panel);
  const Layout top = Layout::Top({780, 110}, 110);
  tab.introduction = kit::AddText(panel, "Text", top, kit::Lines(44, 30), Say("MISSION_INTRO"), kit::Soft).Object();
  tab.allMissionCompletedVisual =
      kit::AddText(panel, "All done", top, kit::Gold(72), Say("MISSION_ALL_DONE"), kit::GoldTop).Object();
  for (int i = 0; i < count; ++i) {
    tab.allMissionButtons.push_back(AddMission(panel, 250 + (rowHeight + 36) * static_cast<float>(i)));
  }
  // Points at the first mission's button, in front of the next row.
  tab.onboardingHandVisual = kit::AddHand(panel, {325, 90}).Object();
}

// ---- before a mission ----

void BuildObjective(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  Rect& panel = kit::AddPanel(screen, "Task", Layout::Center({900, 1040}), Say("MISSIONS"));
  MissionObjectiveScreen& task = screen.Object().Add<MissionObjectiveScreen>();
  Rect& stage = AddPrizeStage(panel, 480);
  task.reward = kit::AddPicture(stage, "Reward", Layout::Center({320, 320}, {0, 46}), "icons/shield!");
  task.rewardQuantity =
      kit::AddText(stage, "Quantity", Layout::Center({260, 130}, {170, -70}), kit::Gold(112), "", kit::GoldTop);
  task.rewardEffect = AddEffect(stage);
  Rect& row = kit::AddRow(panel, "Row", Layout::Top({784, 150}, 606), Hue::Mango);
  task.task = kit::AddText(row, "Text", Layout::Fill(20), kit::Lines(56), "", kit::Ink);
  task.playButton = kit::AddButton(panel, "Start mission", Layout::Bottom({560, 160}, 76), Hue::Mango, Say("PLAY"));
  kit::Breathe(*task.playButton);
  object.Get<BoundPopupView>()->backButton = task.playButton;
}

// ---- after a mission ----

void AddWon(MissionLevelEndScreen& end, Rect& panel) {
  Rect& won = panel.AddPanel("Won", Layout::Fill());
  end.rewards = won;
  const bool hasButton = !Config<KWZMissionConfig>().AutoContinueWinScreen;
  Rect& stage = AddPrizeStage(won, hasButton ? 720 : 940);
  end.reward = kit::AddPicture(stage, "Reward", Layout::Center({400, 400}, {0, 110}), "icons/shield!");
  end.quantityText =
      kit::AddText(stage, "Quantity", Layout::Center({500, 180}, {0, -170}), kit::Gold(160), "", kit::GoldTop);
  end.effectText = AddEffect(stage);
}

void AddMissed(MissionLevelEndScreen& end, Rect& panel) {
  Rect& missed = panel.AddPanel("Missed", Layout::Fill());
  end.missedPickupScene = missed;
  Rect& stage = AddPrizeStage(missed, 430);
  const Layout picture = Layout::Center({290, 290}, {0, 46});
  end.missedReward = kit::AddPicture(stage, "Reward", picture, "icons/shield!");
  end.missedReward->SetColor(Color::White.WithAlpha(0.3f));
  end.filler = kit::AddPicture(stage, "Part", picture, "icons/shield!");
  end.filler->SetFilling(Picture::Filling::Up);
  end.percentText = kit::AddText(stage, "Percent", Layout::Center({740, 90}, {0, -160}), kit::Title(62));
  end.missedText = kit::AddText(missed, "Collected", Layout::Top({500, 90}, 552), kit::Plain(66), "", kit::Soft);
  end.missingPickupsButton = kit::AddButton(missed, "Get the rest", Layout::Top({680, 150}, 668), Hue::Grape,
                                            Say("MISSION_GET_REST"), "icons/clapper-board!");
}

// The ribbon shows a failed mission's name, or a short word after success.
class RibbonAsWideAsTitle : public Component {
 public:
  Ref<Label> title;

 private:
  void OnLateFrame() override {
    if (title->Text() == text_) return;
    text_ = title->Text();
    const float wanted = engine::TextBlock::Measure(text_, title->Style()).x + 190;
    Get<Rect>()->SetSize({std::clamp(wanted, 400.0f, 780.0f), 132});
  }
  std::string text_;
};

void BuildEnd(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  Rect& panel = kit::AddPanel(screen, "Result", Layout::Center({900, 1100}), Say("COMPLETED"));
  MissionLevelEndScreen& end = screen.Object().Add<MissionLevelEndScreen>();
  end.title = panel.FindBelow<Label>();
  end.title->Place().Parent()->Object().Add<RibbonAsWideAsTitle>().title = end.title;
  AddWon(end, panel);
  AddMissed(end, panel);
  end.continueButton = kit::AddButton(panel, "Next", Layout::Bottom({500, 150}, 72), Hue::Mango, Say("NEXT"));
  object.Get<BoundPopupView>()->backButton = end.continueButton;
  end.confetti = screen.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, {0, 300}));
}

void BuildRevive(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  Rect& panel = kit::AddPanel(screen, "Offer", Layout::Center({900, 1070}), Say("CONTINUE"), Hue::Coral);
  MissionReviveScreen& revive = screen.Object().Add<MissionReviveScreen>();
  Rect& stage = AddPrizeStage(panel, 400);
  revive.reward = kit::AddPicture(stage, "Reward", Layout::Center({310, 310}), "icons/shield!");
  revive.progress = kit::AddBar(panel, "Progress", Layout::Top({640, 92}, 540));
  revive.currentPickupsQuantityText =
      kit::AddText(revive.progress->Area(), "Collected", Layout::Fill(4), kit::Title(56, Hue::Leaf));
  revive.reviveButton =
      kit::AddButton(panel, "Revive", Layout::Top({640, 156}, 676), Hue::Grape, Say("REVIVE"), "icons/clapper-board!");
  revive.continueButton = kit::AddButton(panel, "Try again", Layout::Top({560, 118}, 874), Hue::Milk, Say("TRY_AGAIN"));
  revive.leaveButton = kit::AddCloseButton(panel);
  revive.leaveButton->Object().Add<LeaveMissionButton>();
}
}  // namespace

void AddMissionPopups(Templates& templates) {
  templates.Add(GamePopupRequests::Missions, BuildTab);
  templates.Add(GamePopupRequests::MissionObjective, BuildObjective);
  templates.Add(GamePopupRequests::MissionEnd, BuildEnd);
  templates.Add(GamePopupRequests::MissionRevive, BuildRevive);
}

}  // namespace scenes
