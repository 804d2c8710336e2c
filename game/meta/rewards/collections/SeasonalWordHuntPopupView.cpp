/*
 * Draws the state of the season's word hunt into its popup and handles the button that skips a
 * word. OnPrepare lets the popup open only while a hunt is in progress, and OnOpen then starts a
 * routine that repaints every second and asks to close once the hunt is no longer visible. Refresh
 * does the painting for the routine, for the hunt's Changed event and for a skip. It reads
 * everything anew from SeasonalWordHunt, so the view holds no progress of its own that could go
 * stale.
 */
#include "game/meta/rewards/collections/SeasonalWordHuntPopupView.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/meta/rewards/chests/ChestRoadManager.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupHandle.h"

namespace game {

namespace {
// Gives the text key that Title() looks up. Every season without a case of its own, Unknown
// included, gets the Christmas key.
const char* TitleOf(VortelEventType season) {
  switch (season) {
    case VortelEventType::Halloween:
      return "HUNT_HALLOWEEN";
    case VortelEventType::Thanksgiving:
      return "HUNT_THANKSGIVING";
    default:
      return "HUNT_CHRISTMAS";
  }
}

// Needs nothing of the view, so it can still run when the popup is gone. Without a chest manager
// nothing is shown.
void PresentPrize() {
  if (const Ref<ChestRoadManager> chests = ChestRoadManager::Instance()) chests->TryShowEventChest();
}
}  // namespace

std::string SeasonalWordHuntPopupView::Title() {
  return LocalizationManager::GetString(TitleOf(SeasonalWordHunt::ActiveEvent()));
}

void SeasonalWordHuntPopupView::OnInitialize() {
  closeButton->Clicked.Add(this, &SeasonalWordHuntPopupView::RequestClose);
  skipButton->Clicked.Add(this, &SeasonalWordHuntPopupView::OnSkipClicked);
  infoButton->Clicked.Add(this,
                          [this] { GamePopupRequests::Show(GamePopupRequests::SeasonalWordHuntTutorial, Handle()); });
  // Changed is static and can fire while this view has no request, which is why Refresh checks
  // Handle() first.
  SeasonalWordHunt::Changed.Add(this, &SeasonalWordHuntPopupView::Refresh);
}

void SeasonalWordHuntPopupView::OnPrepare(const std::any&) {
  if (SeasonalWordHunt::IsInProgress()) return Refresh();
  Handle()->Cancel();
}

void SeasonalWordHuntPopupView::OnOpen(const std::shared_ptr<PopupHandle>& request) {
  PopupView::OnOpen(request);
  SeasonalWordHunt::MarkSeen();
  ticking_ = StartRoutine(Tick());
}

// Paints at once and then after each second, so the end of the hunt is noticed up to a second
// late.
Routine SeasonalWordHuntPopupView::Tick() {
  while (SeasonalWordHunt::IsVisible()) {
    Refresh();
    co_await RealSeconds(1);
  }
  RequestClose();
}

void SeasonalWordHuntPopupView::Refresh() {
  if (!Handle() || !SeasonalWordHunt::ActiveEntry()) return;  // when the season ends, it stays until it is closed
  const bool completed = SeasonalWordHunt::IsCompleted();
  titleText->SetText(Title());
  countdownText->SetText(SeasonalWordHunt::FormatRemaining(SeasonalWordHunt::RemainingTime()));
  counterText->SetText(Format("{}/{}", SeasonalWordHunt::CompletedWords(), SeasonalWordHunt::Words().size()));
  if (wordText) wordText->Object().SetActive(!completed);
  skipButton->Object().SetActive(!completed);
  skipButton->SetInteractable(SeasonalWordHunt::CanSkip());
  completedLabel->SetActive(completed);
  // Without a current word the label keeps its last text; a completed hunt has hidden it above.
  const auto current = SeasonalWordHunt::TryGetCurrentWord();
  if (current && wordText) {
    wordText->SetText(ColorWord(current->word, SeasonalWordHunt::CollectedLetters()));
  }
  ShowPrize(completed);
}

void SeasonalWordHuntPopupView::ShowPrize(bool completed) {
  // Until the grand prize is handed out, the preview is shown. Once the hunt is completed and no
  // prize is pending, it shows what was really granted.
  const bool isOpen = !completed || SeasonalWordHunt::HasPendingPrize();
  const SeasonalWordHunt::Prize prize = isOpen ? SeasonalWordHunt::PreviewGrandPrize() : SeasonalWordHunt::Granted();
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // A skin id of 0 means that the prize has no skin; then only the coins are shown.
  const SkinData* const skin = skins && prize.skin != 0 ? skins->GetSkinDataByID(prize.skin) : nullptr;
  rewardSkin->SetActive(skin != nullptr);
  if (skin) showSkin(*skin);
  rewardCoinsText->SetText(std::to_string(prize.coins));
}

// Wraps each letter in its own colour tag. For "CAT" with 1 collected, C gets collectedColor, A
// and T get missingColor.
std::string SeasonalWordHuntPopupView::ColorWord(const std::string& word, int collected) const {
  std::string text;
  for (int i = 0; i < static_cast<int>(word.size()); ++i) {
    const std::string& color = i < collected ? collectedColor : missingColor;
    text += Format("<color=#{}>{}</color>", color, word.substr(static_cast<std::size_t>(i), 1));
  }
  return text;
}

// The last word leads to the prize.
void SeasonalWordHuntPopupView::OnSkipClicked() {
  // Holds the request and not the view, since the answer to the video may come after the popup has
  // gone. A prize is pending only after the last word; for the others there is nothing more to do
  // here.
  const auto answered = [request = Handle()](bool advanced) {
    if (!advanced || !SeasonalWordHunt::HasPendingPrize()) return;
    if (!request || request->IsCompleted()) return PresentPrize();
    // Added before Close, so that the completion cannot be missed and the chest comes only after
    // the popup has ended.
    request->Completed.Add([](PopupHandle&) { PresentPrize(); });
    request->Close();
  };
  if (SeasonalWordHunt::TrySkip(answered)) Refresh();
}

}  // namespace game
