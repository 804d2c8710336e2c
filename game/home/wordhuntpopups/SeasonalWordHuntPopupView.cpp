#include "game/home/wordhuntpopups/SeasonalWordHuntPopupView.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntTutorialView.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"

namespace game {

namespace {
std::string Write(Color color) {
  const auto part = [](float value) { return RoundToInt(255 * std::clamp(value, 0.0f, 1.0f)); };
  return Format("{:02X}{:02X}{:02X}{:02X}", part(color.r), part(color.g), part(color.b), part(color.a));
}

void PresentPrize() {
  if (const Ref<ChestRoadManager> chests = Expected<ChestRoadManager>()) chests->TryShowEventChest();
}
}  // namespace

std::string SeasonalWordHuntPopupView::Title() {
  const SeasonalWordHuntData::EventEntry* const entry = SeasonalWordHunt::ActiveEntry();
  return entry ? LocalizationManager::GetStringOr(entry->title, entry->title) : "";
}

void SeasonalWordHuntPopupView::OnInitialize() {
  closeButton->Clicked.Add(this, &SeasonalWordHuntPopupView::RequestClose);
  skipButton->Clicked.Add(this, &SeasonalWordHuntPopupView::OnSkipClicked);
  infoButton->Clicked.Add(this, [this] { GamePopupRequests::Show(SeasonalWordHuntTutorialView::PopupId, Handle()); });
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

Routine SeasonalWordHuntPopupView::Tick() {
  while (SeasonalWordHunt::IsVisible()) {
    Refresh();
    co_await ForegroundSeconds(1);
  }
  RequestClose();
}

void SeasonalWordHuntPopupView::Refresh() {
  const SeasonalWordHuntData::EventEntry* const entry = SeasonalWordHunt::ActiveEntry();
  // After the season, the open popup keeps its content.
  if (!Handle() || SeasonalWordHunt::ActiveEvent() == VortelEventType::Unknown) return;
  const bool completed = SeasonalWordHunt::IsCompleted();
  if (entry) titleText->SetText(Title());
  if (entry && instructionsText) {
    instructionsText->SetText(LocalizationManager::GetStringOr(entry->instructions, entry->instructions));
  }
  if (entry && artImage && !entry->popupArt.empty()) artImage->SetSprite(entry->popupArt);
  countdownText->SetText(SeasonalWordHunt::FormatRemaining(SeasonalWordHunt::RemainingTime()));
  counterText->SetText(Format(counterFormat, SeasonalWordHunt::CompletedWords(), SeasonalWordHunt::Words().size()));
  if (wordText) wordText->Object().SetActive(!completed);
  skipButton->Object().SetActive(!completed);
  skipButton->SetInteractable(SeasonalWordHunt::CanSkip());
  completedLabel->SetActive(completed);
  const auto current = SeasonalWordHunt::TryGetCurrentWord();
  if (current && wordText) {
    wordText->SetText(ColorWord(current->word, SeasonalWordHunt::CollectedLetters()));
  }
  ShowPrize(completed);
}

void SeasonalWordHuntPopupView::ShowPrize(bool completed) {
  const bool isOpen = !completed || SeasonalWordHunt::HasPendingPrize();
  const SeasonalWordHunt::Prize prize = isOpen ? SeasonalWordHunt::PreviewGrandPrize() : SeasonalWordHunt::Granted();
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const SkinData* const skin = skins && prize.skin != 0 ? skins->GetSkinDataByID(prize.skin) : nullptr;
  const Template model = skin ? skin->meshSkinData.meshSkinPrefab : Template();
  rewardSkin->SetActive(static_cast<bool>(model));
  if (rewardSkinPreview) rewardSkinPreview->Show(model);
  rewardCoinsText->SetText(Format(rewardCoinsFormat, prize.coins));
}

std::string SeasonalWordHuntPopupView::ColorWord(const std::string& word, int collected) const {
  std::string text;
  for (const std::string& letter : base::SplitLetters(word)) {
    text += Format("<color=#{}>{}</color>", Write(collected-- > 0 ? collectedColor : missingColor), letter);
  }
  return text;
}

void SeasonalWordHuntPopupView::OnRelease(PopupCompletion) {
  ticking_.Stop();
  if (rewardSkinPreview) rewardSkinPreview->Clear();
}

void SeasonalWordHuntPopupView::OnSkipClicked() {
  const auto answered = [request = Handle()](bool advanced) { OnSkipResult(request, advanced); };
  if (SeasonalWordHunt::TrySkip(answered)) Refresh();
}

// After the last word, shows the prize.
void SeasonalWordHuntPopupView::OnSkipResult(const std::shared_ptr<PopupHandle>& request, bool advanced) {
  if (!advanced || !SeasonalWordHunt::HasPendingPrize()) return;
  if (!request || request->IsCompleted()) return PresentPrize();
  request->Completed.Add([](PopupHandle&) { PresentPrize(); });
  request->Close();
}

}  // namespace game
