/*
 * Puts together what lies over the world map: purses, golden shield badge, income, upgrades and,
 * on a canvas of their own above the rest, the popups. The wiring between them is here, too: the
 * map controller's events open the country and quest panels, and the opening of the world starts
 * the activity log's news. The two small views sit on the parent of the widget that they switch on
 * and off, so that they keep running while it is hidden.
 */
#include "scenes/worldmap/panels/WorldMapPanels.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/kits/HapticController.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3GoldenShieldController.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "scenes/hud/Purse.h"
#include "scenes/kit/Say.h"
#include "scenes/worldmap/panels/ActivityLog.h"
#include "scenes/worldmap/panels/ClaimPanel.h"
#include "scenes/worldmap/panels/PanelPieces.h"
#include "scenes/worldmap/panels/QuestPanel.h"
#include "scenes/worldmap/panels/UpgradePanel.h"

namespace scenes {
using namespace game;

namespace {
// Beside the map while it protects the player.
class WorldV3GoldenShieldSmallView : public Component {
 public:
  Ref<GameObject> content;
  Ref<Label> timerText;

 private:
  void OnFrame() override {
    const auto shield = WorldV3GoldenShieldController::Instance();
    const bool isActive = shield && shield->IsGoldenShieldActive();
    content->SetActive(isActive);
    if (isActive) timerText->SetText(ServiceLocator::TimeSpanToString(shield->MissingTime()));
  }
};

// A rival's shield broke under the player's choice: he sees why nothing else happens, and can choose again.
class BrokenShieldView : public Component {
 public:
  Ref<Group> note;

 private:
  void OnStart() override {
    if (const auto world = WorldV3SimulationController::Instance()) {
      world->ShieldsChange.Add(this, [this](const WorldV3CountryModel&) { Show(); });
    }
  }
  void Show() {
    // A shield may break while the note for the last one still shows. If that sequence went on,
    // its end would fade the new note and switch it off early.
    showing_.Stop();
    HapticController::Play(HapticPreset::Medium);
    Get<Sound>()->PlayOnce("SHIELD_IMPACT");
    note->Object().SetActive(true);
    // The last run left the alpha at 0, or somewhere on the way if it was stopped, so the start
    // values are set anew.
    note->SetAlpha(1);
    note->Place().SetScale(0.6f);
    // On screen for 1.7 s: 0.25 to grow, 1.2 to stay, 0.25 to fade.
    showing_ = Sequence()
                   .Then(note->Place().ScaleTo(1, 0.25f).Ease(Ease::OutBack))
                   .Pause(1.2f)
                   .Then(note->FadeTo(0, 0.25f))
                   .Call([this] { note->Object().SetActive(false); })
                   .Play(this);
  }
  Playback showing_;
};

void AddBrokenShieldNote(Rect& screen) {
  Rect& area = screen.AddPanel("Broken shield", Layout::Bottom({900, 250}, 260));
  Group& note = area.Object().Add<Group>();
  // Lets taps through to the map, where the player can choose again while the note is up.
  note.SetBlocksTouches(false);
  kit::AddPicture(area, "Shield", Layout::Top({150, 150}, 0), "icons/shield!");
  TextStyle style = kit::Title(54, Hue::Coral);
  style.smallestSize = 30;
  kit::AddText(area, "Text", Layout::Bottom({880, 90}, 0), style, Say("ATTACK_AGAIN"));
  area.Object().SetActive(false);
  // Show gets the Sound from its own object, so both have to be on `screen`.
  screen.Object().Add<Sound>();
  screen.Object().Add<BrokenShieldView>().note = note;
}
}  // namespace

void AddWorldMapPanels(Rect& area, WorldV3MapController& map) {
  Picture& coins = AddCoinPurse(area, Layout::TopRight({290, 72}, {290, 80}));
  AddGemPurse(area, Layout::TopRight({220, 72}, {40, 80}));

  WorldV3GoldenShieldSmallView& badge = area.Object().Add<WorldV3GoldenShieldSmallView>();
  badge.timerText = AddPill(area, "Golden shield", Layout::TopLeft({236, 66}, {36, 320}), Hue::Mango, "icons/shield!");
  // AddPill gives the text; its parent is the whole pill with the icon, which is what has to
  // vanish.
  badge.content = badge.timerText->Place().Parent()->Object();

  WorldV3ClaimPanelView& income = AddClaimPanel(area);
  WorldV3UpgradePanelView& country = AddUpgradePanel(area);
  // Over everything else that the map shows.
  Rect& popups = area.FindAbove<Canvas>()->Place().Parent()->Object().AddChild("Popups").Add<Canvas>().SafeArea();
  AddBrokenShieldNote(popups);
  WorldV3StartQuestPanelView& quest = AddQuestPanel(popups);
  WorldV3ActivityLogPanelView& log = AddActivityLog(popups);
  income.purse = coins;
  income.coins = AddCurrencyFly(area);

  map.OwnCountryChange.Add(&country, &WorldV3UpgradePanelView::Show);
  map.QuestClick.Add(&quest, &WorldV3StartQuestPanelView::Show);
  map.closeButtons = {log.closeButton, quest.closeButton, country.closeButton};
  if (const auto world = WorldV3Controller::Instance()) {
    world->Open.Add(&log, [&log](bool isOpen, const WorldV3WorldOpenModel& model) {
      // News is played only on a default opening; closing and other ways to open pass without it.
      if (isOpen && model.openType == WorldV3WorldOpenTypes::Default) log.ShowNews();
    });
  }
}

}  // namespace scenes
