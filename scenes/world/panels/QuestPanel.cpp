/*
 * Presents the current quest and counts down its time. Show does nothing without a quest country;
 * otherwise it fills in the country and the task, activates the cover and plays the entrance. From
 * then on UpdateTimer runs in each frame, wobbles the stopwatch and hides the panel once the quest
 * is gone. The buttons only raise events, so whoever listens must start the level or call Hide.
 * The countdown is a component of its own, which also works outside this panel.
 */
#include "scenes/world/panels/QuestPanel.h"

#include <utility>

#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "game/parts/texts/ClockText.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/quests/WorldMapQuestTaskManager.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "scenes/kit/Say.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
class QuestTimer : public Component {
 public:
  Ref<Label> time;

 private:
  void OnFrame() override {
    // The quest is asked for only if there is a quest country; otherwise the time counts as 0.
    const WorldV3ActiveQuestModel* const quest =
        WorldV3QuestController::QuestCountry() ? WorldV3QuestController::Instance()->GetCurrentQuest() : nullptr;
    const int left = quest ? static_cast<int>(quest->RemainingSeconds()) : 0;
    // The text is set only when the whole second changes. The initial -1 makes sure that even a 0
    // is written the first time.
    if (std::exchange(shown_, left) != left) time->SetText(ClockText(left));
  }
  int shown_ = -1;
};
}  // namespace

Label& AddQuestTimer(Rect& parent, const Layout& layout) {
  Label& time = AddPill(parent, "Time", layout, Hue::Lagoon, "icons/stopwatch!");
  time.Object().Add<QuestTimer>().time = time;
  return time;
}

// ---- the panel ----

void WorldV3StartQuestPanelView::OnCreated() {
  // Show sets wasShown_ before it activates the object, so a panel that is created by that very
  // activation stays visible.
  Object().SetActive(wasShown_);  // the scene may have left it active
  startButton->Clicked.Add(this, [this] { StartClick.Raise(); });
  closeButton->Clicked.Add(this, [this] { CloseClick.Raise(); });
}

void WorldV3StartQuestPanelView::Show() {
  const WorldV3CountryModel* const country = WorldV3QuestController::QuestCountry();
  if (!country) return;
  constexpr const char* shape = "country of the quest";
  // The shape is stored under one fixed name and must be there before countryShape asks for it
  // below.
  if (const auto shapes = CountryShapesController::Instance()) shapes->AddSprite(*country, shape);
  wasShown_ = true;
  Object().SetActive(true);
  countryShape->SetSprite(shape);
  countryFlag->SetSprite(country->Flag());
  countryTitle->SetText(country->Title());
  // The quest is used without a check here, relying on the quest country found at the top.
  questObjectiveText->SetText(WorldMapQuestTaskManager::Describe(
      WorldV3QuestController::Instance()->GetCurrentQuest()->taskInstance, &WorldMapQuestTaskData::TaskDescription));
  EnterAnimation();
}
void WorldV3StartQuestPanelView::Hide() {
  // A panel that is already hidden must not trigger a dissolve of the screen.
  if (Object().IsActive()) Graphics::Dissolve(0.2f);
  Object().SetActive(false);
}

// Fades everything in while the parts spring up one after another. The last one, the flag, starts
// at 0.3 and ends at 0.65 seconds. For the flag the parent is animated, so that its paper edge
// grows with it.
void WorldV3StartQuestPanelView::EnterAnimation() {
  constexpr float seconds = 0.35f;
  const Ref<Group> all = Get<Group>();
  StopTweens(all);
  all->SetAlpha(0);
  all->FadeTo(1, seconds).Play(all);
  const std::pair<Ref<Transform>, float> parts[] = {{panel->Place(), 0.0f},
                                                    {closeButton->Place(), 0.15f},
                                                    {startButton->Place(), 0.15f},
                                                    {countryShape->Place(), 0.25f},
                                                    {countryFlag->Place().Parent(), 0.3f}};
  for (const auto& [part, delay] : parts) {
    // Each part owns its tweens, so a second Show also cancels a pulse of the start button that is
    // still waiting.
    StopTweens(part);
    SpringUp(*part, seconds).Delay(delay).Play(part);
  }
  // Waits until the button's own spring has ended at 0.15 + 0.35 = 0.5 seconds, because both
  // change its scale.
  startButton->Place().ScaleTo(1.07f, 0.45f).Punch().Delay(0.7f).Play(startButton->Place());
}

// Also the way the panel closes by itself: without a quest country it hides before the quest is
// read.
void WorldV3StartQuestPanelView::UpdateTimer() {
  if (!WorldV3QuestController::QuestCountry()) return Hide();
  const int left = static_cast<int>(WorldV3QuestController::Instance()->GetCurrentQuest()->RemainingSeconds());
  if (std::exchange(lastRemainingSeconds_, left) == left) return;
  // Finishing the last wobble, instead of stopping it halfway, lets the next one start from rest,
  // so no tilt builds up.
  FinishTweens(timer);
  timer->TurnTo(Rotation::Euler(0, 0, 12), 0.3f).Punch().Play(timer);
}

WorldV3StartQuestPanelView& AddQuestPanel(Rect& screen) {
  Rect& cover = screen.AddPanel("Quest", Layout::Fill(-400));
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.6f));
  shade.SetTakesTouches(true);
  cover.Object().Add<GuardedGroup>();  // START may lie where the player has tapped the quest's mark
  WorldV3StartQuestPanelView& view = cover.Object().Add<WorldV3StartQuestPanelView>();
  Rect& panel = kit::AddPanel(cover, "Panel", Layout::Center({900, 1120}), Say("QUEST"));
  view.panel = panel;
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 440}, 104));
  view.countryShape = kit::AddPicture(stage, "Shape", Layout::Center({400, 400}), "");
  view.countryFlag = AddCountryFlag(stage, Layout::Center({170, 126}, {230, -120}));
  TextStyle name = kit::Plain(76);
  name.smallestSize = 36;
  view.countryTitle = kit::AddText(panel, "Name", Layout::Top({800, 96}, 568), name, "", kit::Ink);
  TextStyle task = kit::Grouped(kit::Note(40));
  task.smallestSize = 26;
  kit::AddText(panel, "Prize", Layout::Top({760, 62}, 662), kit::Note(44), Say("QUEST_PRIZE"), Hue::Grape.bottom);
  view.questObjectiveText = kit::AddText(panel, "Task", Layout::Top({760, 104}, 724), task, "", kit::Soft);
  const Label& time = AddQuestTimer(panel, Layout::Top({210, 66}, 838));
  // AddPill returns only the text, so the icon is looked up through the pill, the text's parent.
  view.timer = time.Place().Parent()->Object().FindBelow<Picture>()->Place();
  view.startButton = kit::AddButton(panel, "Start", Layout::Bottom({470, 138}, 52), Hue::Mango, Say("START"));
  view.closeButton = kit::AddCloseButton(panel);
  cover.Object().SetActive(false);
  // Added when the cover is already inactive, so that the map stays free to drag until Show.
  HoldMapBehind(cover.Object());
  return view;
}

}  // namespace scenes
