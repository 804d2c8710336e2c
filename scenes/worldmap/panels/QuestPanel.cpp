/*
 * Offers the quest's country in a popup, and keeps a button on the map that opens it. Neither
 * stores the quest: both ask the quest controller anew in each frame, so the button comes and goes
 * with the quest and the popup closes when it ends. Starting only closes the popup and raises the
 * map controller's FillCountryClick for that country.
 */
#include "scenes/worldmap/panels/QuestPanel.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/worldmap/panels/PanelPieces.h"

namespace scenes {
using namespace game;

static const WorldV3CountryModel* QuestCountry() {
  const auto quests = WorldV3QuestController::Instance();
  return quests ? quests->PlayableCountry() : nullptr;
}
// Takes the controller and its quest as given, so call it only after QuestCountry() has returned a
// country in the same frame.
static std::string TimeLeft() {
  return ServiceLocator::TimeSpanToString(WorldV3QuestController::Instance()->GetCurrentQuest()->RemainingSeconds());
}

void WorldV3StartQuestPanelView::OnCreated() {
  startButton->Clicked.Add(this, &WorldV3StartQuestPanelView::Start);
  closeButton->Clicked.Add(this, &WorldV3StartQuestPanelView::Hide);
}

void WorldV3StartQuestPanelView::Show() {
  const WorldV3CountryModel* const country = QuestCountry();
  if (!country) return;
  Object().SetActive(true);
  countryFlag->SetSprite(country->Flag());
  countryTitle->SetText(country->Title());
  kit::PopIn(*panel);
}
void WorldV3StartQuestPanelView::Hide() { Object().SetActive(false); }

void WorldV3StartQuestPanelView::OnFrame() {
  // The quest can end while the popup is open. Leaving here also keeps TimeLeft from asking a
  // quest that is gone.
  if (!QuestCountry()) return Hide();
  timerText->SetText(TimeLeft());
}

void WorldV3StartQuestPanelView::Start() {
  // Looked up again instead of kept from Show. If the quest has ended since, the tap just closes
  // the popup.
  const WorldV3CountryModel* const country = QuestCountry();
  const auto map = WorldV3MapController::Instance();
  Hide();
  if (country && map) map->FillCountryClick.Raise(*country, {});
}

namespace {
// Belongs on the button's parent: it switches the button off while there is no quest, and must go
// on getting frames to switch it on again.
class QuestButton : public Component {
 public:
  Ref<GameObject> button;
  Ref<Label> time;
  Ref<WorldV3StartQuestPanelView> panel;

 private:
  void OnStart() override {
    button->Get<Button>()->Clicked.Add(this, [this] { panel->Show(); });
  }
  void OnFrame() override {
    const bool isOffered = QuestCountry() != nullptr;
    button->SetActive(isOffered);
    if (isOffered) time->SetText(TimeLeft());
  }
};
}  // namespace

void AddQuestPanel(Rect& buttons, Rect& screen) {
  // The negative margin lets the shade reach 400 beyond each side of the safe area.
  Rect& cover = screen.AddPanel("Quest", Layout::Fill(-400));
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.6f));
  shade.SetTakesTouches(true);
  WorldV3StartQuestPanelView& view = cover.Object().Add<WorldV3StartQuestPanelView>();
  Rect& panel = kit::AddPanel(cover, "Panel", Layout::Center({900, 940}), LocalizationManager::GetString("QUEST"));
  view.panel = panel;
  view.countryFlag = AddCountryFlag(panel, Layout::Top({340, 250}, 112));
  TextStyle name = kit::Plain(76);
  name.smallestSize = 36;
  view.countryTitle = kit::AddText(panel, "Name", Layout::Top({800, 96}, 384), name, "", kit::Ink);
  TextStyle task = kit::Note(40);
  task.smallestSize = 26;
  kit::AddText(panel, "Task", Layout::Top({760, 104}, 484), task, LocalizationManager::GetString("QUEST_TASK"),
               kit::Soft);
  view.timerText = AddPill(panel, "Time", Layout::Top({300, 66}, 602), Hue::Lagoon, "icons/stopwatch!");
  view.startButton = kit::AddButton(panel, "Start", Layout::Bottom({470, 138}, 52), Hue::Mango,
                                    LocalizationManager::GetString("START"));
  view.closeButton = kit::AddCloseButton(panel);
  cover.Object().SetActive(false);

  QuestButton& opener = buttons.Object().Add<QuestButton>();
  opener.time = kit::AddEventButton(buttons, "Quest button", Layout::TopRight({132, 132}, {36, 320}), Hue::Mango,
                                    "icons/triangular-flag!", "");
  // AddEventButton gives only the label, so the button is fetched as the newest child. Add nothing
  // else to `buttons` between the two statements.
  opener.button = buttons.Place().Children().back()->Object();
  opener.panel = view;
}

}  // namespace scenes
