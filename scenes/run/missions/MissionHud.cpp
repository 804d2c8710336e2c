// The HUD of mission levels.
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/missions/ChallengesOnboardingPopup.h"
#include "game/run/missions/LeaveMissionButton.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionsManager.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/missions/MissionTemplates.h"

namespace scenes {
using namespace game;

namespace {
Picture& AddFill(Rect& parent, const Layout& layout, Color color) {
  Rect& track = parent.AddPanel("Track", layout);
  track.AddChild<Drawing>("Ground", Layout::Fill(-4)).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Groove({}, size);
  });
  Picture& fill = track.AddChild<Picture>("Fill", Layout::Fill(6));
  fill.SetColor(color);
  fill.SetRounding(layout.size.y / 2 - 6);
  fill.SetMoulded(true);
  fill.SetFill(0);
  return fill;
}

Layout AtEnd(float side, float size) { return {{side, 0.5f}, {side, 0.5f}, {0.5f, 0.5f}, {}, {size, size}}; }

void AddWaiting(MissionLevelScreenManager& mission, Rect& screen) {
  Rect& waiting = screen.AddPanel("Waiting", Layout::Fill());
  Rect& ribbon = waiting.AddPanel("Ribbon", Layout::Top({780, 120}, 70));
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Grape); });
  mission.ribbonText = kit::AddText(ribbon, "Mission name", Layout::Fill(28), kit::Title(64));
  const Layout beside = Layout::TopLeft({96, 96}, {40, 218});
  kit::AddRoundButton(waiting, "Leave mission", beside, Hue::Milk, "glyphs/sign-out")
      .Object()
      .Add<LeaveMissionButton>();
  mission.missionRibbon = waiting.Object();
}

// The bar from the ball to the mission's prize.
void AddTopBar(MissionLevelScreenManager& mission, Rect& screen, GameplayHudController& hud) {
  Rect& bar = screen.AddPanel("Progress", Layout::Top({640, 100}, 80));
  GameplayProgressBar& progress = bar.Object().Add<GameplayProgressBar>();
  progress.progressionImage = AddFill(bar, Layout::Center({640, 42}), Color::Hex("FFB21E"));
  hud.ribbonBars.push_back(progress);
  kit::AddPicture(bar, "From", AtEnd(0, 84), "icons/triangular-flag!");
  mission.topBarBooster = kit::AddPicture(bar, "Booster", AtEnd(1, 112), "icons/shield!");
  mission.topBarBoosterQuantity =
      kit::AddText(bar, "Quantity", {{1, 0}, {1, 0}, {0.5f, 0.5f}, {44, 8}, {100, 50}}, kit::Title(44, Hue::Mango));
  mission.missionTopBarProgression = bar.Object();
}

void AddCollection(MissionLevelScreenManager& mission, Rect& screen) {
  Rect& area = screen.AddPanel("Collection", Layout::Top({440, 100}, 216));
  mission.collection = area;
  mission.collectionProgressionActiveAnchor = area.Position();
  // Moves aside to keep the tower visible.
  mission.collectionProgressionCompletedAnchor = area.Position() + Vec2{-230, 0};
  mission.collectionProgressionImage = AddFill(area, Layout::Center({400, 64}, {20, 0}), Color::Hex("35BE55"));
  mission.collectionText =
      kit::AddText(area, "Collected", Layout::Center({300, 60}, {34, 0}), kit::Title(46, Hue::Leaf));
  kit::AddPicture(area, "Gem", AtEnd(0, 104), "icons/gem-stone!");
  mission.collectionProgressionBooster = kit::AddPicture(area, "Booster", AtEnd(1, 88), "icons/shield!");
  mission.collectionProgressionCompleteObject =
      kit::AddPicture(area, "Complete", {{1, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {26, -26}, {60, 60}},
                      "icons/check-mark-button!")
          .Object();
}

void AddIntroduction(MissionsManager& missions, Scene& scene) {
  GameObject& object = scene.AddObject("Missions introduction");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(40);  // below the navigation bar, since boosters fly to one of its tabs
  ChallengesOnboardingPopup& popup = object.Add<ChallengesOnboardingPopup>();
  Group& content = canvas.Area().AddChild<GuardedGroup>("Content", Layout::Fill());
  popup.visualParent = content;
  AddCover(content.Area(), "Shade");
  Rect& panel = kit::AddPanel(content.Area(), "Introduction", Layout::Center({900, 960}), Say("MISSIONS"));
  Rect& stage = kit::AddStage(panel, Layout::Top({784, 400}, 104));
  kit::AddSpark(stage, {-340, 130}, 64);
  kit::AddSpark(stage, {344, 104}, 74);
  kit::AddSpark(stage, {-330, -140}, 44);
  kit::AddSpark(stage, {322, -136}, 50);
  kit::AddText(panel, "Text", Layout::Top({760, 150}, 538), kit::Lines(54), Say("MISSION_INTRO"), kit::Soft);
  Button& button = kit::AddButton(panel, "Open missions", Layout::Bottom({560, 160}, 76), Hue::Mango, Say("PLAY"));
  kit::Breathe(button);
  popup.button = button;
  float x = -250;
  for (const BoostersManager::BoosterType type : BoostersManager::AllTypes) {
    const Layout place = Layout::Center({256, 256}, {x, 176});
    popup.boosterIcons.push_back(
        kit::AddPicture(canvas.Area(), "Booster", place, BoostersManager::PictureOf(type)).Area());
    x += 250;
  }
  missions.onboardingPopup = popup;
  object.SetActive(false);
}
}  // namespace

void AddMissionHud(Scene& scene, GameObject& managers, GameplayHudController& hud) {
  GameObject& object = scene.AddObject("Mission HUD");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetLeastHeight(1920);
  Rect& screen = canvas.SafeArea();
  MissionLevelScreenManager& mission = *managers.Get<MissionLevelScreenManager>();
  mission.missionProgressViewObject = object;
  AddWaiting(mission, screen);
  AddTopBar(mission, screen, hud);
  AddCollection(mission, screen);
  AddIntroduction(*managers.Get<MissionsManager>(), scene);
}

}  // namespace scenes
