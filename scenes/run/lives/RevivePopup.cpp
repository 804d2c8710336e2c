/*
 * Builds the popup that follows a lost run, with alternative panels for one view. Build() creates
 * ReviveViewSimple first, then each Add function makes one part and stores its references in that
 * view. Only the offer and the quest card are left active; the panel without an offer, the score
 * and the new best start switched off. The quest card has a component of its own and shares just
 * its revive hint with the view.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupContentScale.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/lives/ReviveViewSimple.h"
#include "game/world/quests/WorldMapQuestGameOver.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// Below the HUD's texts about the lost run.
Layout Below(float height) { return Layout::Center({900, height}, {0, -150}); }
// Starts 96 below the top of either offer panel. With a height of 320 it ends at 416, above the
// revive button at 446; with 420 it ends at 516, above the button that starts at 570.
Rect& AddHeartStage(Rect& panel, float height) { return kit::AddShowcase(panel, Layout::Top({784, height}, 96)); }

void AddOffer(ReviveViewSimple& view, Rect& screen) {
  Rect& panel = kit::AddPanel(screen, "Offer", Below(780), Say("CONTINUE"), Hue::Coral);
  view.offerPanel = panel.Object();
  Rect& heart = AddHeartStage(panel, 320).AddPanel("Heart", Layout::Center({256, 256}));
  view.heartPanel = heart.Object();
  // Holds only the two heart pictures. The seconds are a child of the outer panel, so they keep
  // still when the view moves or scales the beating part.
  Rect& beating = heart.AddPanel("Beating", Layout::Fill());
  view.heart = beating.Place();
  // The pale heart lies under the full one at the same place and shows wherever the clockwise
  // filling has left the full one open.
  kit::AddPicture(beating, "Empty", Layout::Fill(), "icons/red-heart").SetColor(Color::White.WithAlpha(0.3f));
  view.heartFill = kit::AddPicture(beating, "Full", Layout::Fill(), "icons/red-heart");
  view.heartFill->SetFilling(Picture::Filling::Clockwise);
  view.timerText = kit::AddText(heart, "Seconds", Layout::Center({160, 130}, {0, 6}), kit::Title(100, Hue::Coral));
  view.isTimerLimited = true;
  view.firstCountdown = 9;

  view.reviveButton =
      kit::AddButton(panel, "Revive", Layout::Top({620, 150}, 446), Hue::Grape, Say("REVIVE"), "icons/clapper-board!");
  view.noThanksButton = kit::AddButton(panel, "No thanks", Layout::Top({460, 112}, 616), Hue::Milk, Say("NO_THANKS"));
}

void AddNoOffer(ReviveViewSimple& view, Rect& screen) {
  // The same size and place as the offer, so one can take the place of the other. The title is
  // empty because the ribbon below carries it, as a label that the view can reach.
  Rect& panel = kit::AddPanel(screen, "No offer", Below(780), "");
  view.lostPanel = panel.Object();
  kit::AddPicture(AddHeartStage(panel, 420), "Heart", Layout::Center({356, 356}), "icons/broken-heart");
  // Both anchors are the middle of the upper edge and the pivot is the ribbon's centre, so half of
  // its 132 units stand out above the panel.
  const Vec2 top{0.5f, 1};
  Rect& ribbon = panel.AddPanel("Ribbon", {top, top, {0.5f, 0.5f}, {}, {560, 132}});
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  view.lostTitle = kit::AddText(ribbon, "Title", Layout::Fill(30), kit::Title(70, Hue::Coral));
  view.againButton = kit::AddButton(panel, "Again", Layout::Bottom({560, 150}, 60), Hue::Mango, Say("TRY_AGAIN"));
  // The button was made with its label inside. The view keeps that label as well, to be able to
  // change the words.
  view.againText = view.againButton->Object().FindBelow<Label>();
  kit::Breathe(*view.againButton);
  // Would otherwise lie over the offer from the start.
  panel.Object().SetActive(false);
}

// Adds the score above both offers. Shown only in the endless tower.
void AddScore(ReviveViewSimple& view, Rect& screen) {
  // Reaches from 445 to 615 above the middle, while the offer panels end at 240, so the ribbon,
  // which goes up to 306, stays clear of the digits.
  Rect& panel = screen.AddPanel("Score", Layout::Center({800, 170}, {0, 530}));
  view.normalScorePanel = panel.Object();
  view.normalScoreText = kit::AddText(panel, "Digits", Layout::Fill(), kit::Grouped(kit::Title(150)));
  panel.Object().SetActive(false);
}

void AddNewBest(ReviveViewSimple& view, Rect& screen) {
  Rect& panel = kit::AddPanel(screen, "New best", Below(560), Say("NEW_RECORD"), Hue::Lagoon);
  view.nextPanel = panel.Object();
  panel.Object().Add<GuardedGroup>();  // NEXT lies where the player has declined to go on
  view.highScoreText =
      kit::AddText(panel, "Score", Layout::Top({700, 170}, 110), kit::Grouped(kit::Plain(140)), "", kit::Ink);
  view.nextButton = kit::AddButton(panel, "Next", Layout::Bottom({470, 150}, 70), Hue::Mango, Say("NEXT"));
  view.confettiExplosion = panel.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  panel.Object().SetActive(false);
}

void AddQuest(ReviveViewSimple& view, Rect& screen) {
  // Its upper edge is at -562 and the offer panels end at -540, which leaves a gap of 22.
  Rect& card = screen.AddPanel("Quest", Layout::Center({820, 128}, {0, -626}));
  kit::AddGround(card, [](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  // Sits on the surrounding rectangle and not on the card, so that it stays active while the card
  // is switched off.
  WorldMapQuestGameOver& quest = screen.Object().Add<WorldMapQuestGameOver>();
  quest.GOContainer = card.Object();
  quest.flag = card.AddChild<Picture>("Flag", Layout::At({0, 0.5f}, {104, 78}, {34, 4}));
  quest.flag->SetRounding(16);
  TextStyle task = kit::Grouped(kit::Plain(40));
  // A long task may shrink from 40 to 26 to fit into its 620 units, which begin 32 to the right of
  // the flag.
  task.smallestSize = 26;
  quest.TXTDescription = kit::AddText(card, "Task", Layout::TopRight({620, 56}, {30, 14}), task, "", kit::Ink);
  quest.ProgressFillUp = kit::AddBar(card, "Progress", Layout::At({1, 0}, {620, 44}, {30, 20}));
  TextStyle small = kit::Title(32);
  small.smallestSize = 18;
  // Ends at 456 within the 620 wide bar. The count begins at 478, so the two texts never share a
  // place.
  Rect& offer = quest.ProgressFillUp->Area().AddPanel("Offer", Layout::At({0, 0.5f}, {440, 40}, {16, 0}));
  // The view holds this outer panel and the quest component holds the text inside it. The hint is
  // therefore visible only while both are switched on.
  view.rvEnabled = offer.Object();
  quest.GOReviveToCompleteText = kit::AddText(offer, "Hint", Layout::Fill(), small, Say("QUEST_REVIVE")).Object();
  quest.TXTProgress =
      kit::AddText(quest.ProgressFillUp->Area(), "Count", Layout::At({1, 0.5f}, {130, 40}, {12, 0}), small);
  quest.GOThickWhenCompleted =
      kit::AddPicture(card, "Done", Layout::At({1, 0}, {60, 60}, {14, 12}), "icons/check-mark-button").Object();
}

// Shrinks on low screens, to stay between the HUD and a banner.
Rect& AddContent(Rect& screen) {
  PopupContentScale& scale = screen.AddChild<PopupContentScale>("Size", Layout::Fill());
  scale.matchWidthOrHeight = 0;
  // Keeps the content from growing beyond its designed size on high screens.
  scale.largest = 1;
  scale.leastHeight = 1810;
  Rect& content = scale.Area().AddPanel("Content", Layout::Fill());
  scale.content = content;
  return content;
}

void Build(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  // Has to exist before the parts, since each of them writes into it. All the parts go into the
  // scaled content, so they shrink together and keep their distances.
  ReviveViewSimple& view = screen.Object().Add<ReviveViewSimple>();
  view.fadeInDuration = 0.12f;
  view.answersAtOnce = true;
  Rect& content = AddContent(screen);
  AddOffer(view, content);
  AddNoOffer(view, content);
  AddScore(view, content);
  AddNewBest(view, content);
  AddQuest(view, content);
}
}  // namespace

// Hands over Build() uncalled, under the name by which the popup is requested.
void AddRevivePopup(Templates& templates) { templates.Add(GamePopupRequests::Revive, Build); }

}  // namespace scenes
