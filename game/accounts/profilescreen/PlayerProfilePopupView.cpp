#include "game/accounts/profilescreen/PlayerProfilePopupView.h"

#include "base/Log.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "base/Turn.h"
#include "engine/platform/Files.h"
#include "engine/platform/Gallery.h"
#include "engine/render/Photo.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TextField.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/accounts/profilescreen/PlayerProfileStats.h"
#include "game/home/leagues/League.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/SaveData.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void PlayerProfileStatView::SetText(const std::string& text) const { valueLabel->SetText(text); }
void PlayerProfileStatView::SetValue(int value) const { SetText(Format("{}", value)); }
void PlayerProfileStatView::SetIcon(const std::string& sprite) const {
  if (!icon) return;
  icon->Object().SetActive(!sprite.empty());
  if (!sprite.empty()) icon->SetSprite(sprite);
}

static Turn choosing;  // a new change of the picture wins over an earlier one that is still being read

void PlayerProfilePopupView::OnInitialize() {
  nameField->SetLongest(PlayerProfileData::MaxNameLength);
  nameField->Began.Add(this, [this] {
    if (!PlayerProfileData::HasName()) nameField->SetText("");  // otherwise the player would have to delete "You" first
  });
  nameField->Ended.Add(this, &PlayerProfilePopupView::EditName);
  nameEditButton->Clicked.Add(this, [this] { nameField->SetWriting(true); });
  pictureButton->Clicked.Add(this, &PlayerProfilePopupView::PickPicture);
  removePictureButton->Clicked.Add(this, [] {
    choosing.Next();
    PlayerProfileData::ClearPicture();
  });
  closeButton->Clicked.Add(this, [this] { RequestClose(); });
  // A tap beside the name first ends the editing.
  backgroundButton->HeldChanged.Add(this,
                                    [this](bool held) { wasWriting_ = held ? nameField->IsWriting() : wasWriting_; });
  backgroundButton->Clicked.Add(this, [this] {
    if (!wasWriting_) RequestClose();
  });
}

void PlayerProfilePopupView::OnPrepare(const std::any&) {
  PlayerProfileData::Changed.Add(this, &PlayerProfilePopupView::Refresh);
  Refresh();
}
void PlayerProfilePopupView::OnRelease(PopupCompletion) {
  PlayerProfileData::Changed.Remove(this, &PlayerProfilePopupView::Refresh);
}

// The keyboard would hide the buttons of a question about the account, which may come while the player writes.
void PlayerProfilePopupView::OnCoverageChanged(bool covered) {
  if (covered) nameField->SetWriting(false);
}

// After a sign-out, another player may get the device back once the profile is closed. Until then, name and picture are
// still the former player's, and cannot be changed.
void PlayerProfilePopupView::OnFrame() {
  const bool canChange = !DevicePlayers::IsChangeRequested();
  head->SetInteractable(canChange);
  head->SetAlpha(canChange ? 1 : 0.5f);
}

void PlayerProfilePopupView::Refresh() {
  removePictureButton->Object().SetActive(!PlayerProfileData::GetPicture().empty());
  if (!nameField->IsWriting()) nameField->SetText(PlayerProfileData::Name());
  const League& current = PlayerProfileStats::CurrentLeague();
  league.SetText(current.NameInWords());
  league.SetIcon(current.trophy);
  highestScore.SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(PlayerProfileStats::HighestScore())));
  totalScore.SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(PlayerProfileStats::TotalScore())));
  firstTryWins.SetValue(PlayerProfileStats::FirstTryWins());
  skinsUnlocked.SetText(Format("{}/{}", PlayerProfileStats::SkinsUnlocked(), PlayerProfileStats::SkinsTotal()));
}

void PlayerProfilePopupView::EditName(const std::string& name) {
  if (DevicePlayers::IsChangeRequested()) return Refresh();
  const std::string before = PlayerProfileData::Name();
  PlayerProfileData::SetName(name);
  SaveData::FlushSoon(true);  // stores when the name was chosen: another device may choose a later one
  if (PlayerProfileData::Name() != before) sdk::MorvikTevla::TrackCustomEventWithContext("profile_name_changed");
}

// ---- the picture ----

// The picture may be ready after the profile is closed. It is dropped if the game has restarted, maybe for another
// player.
void PlayerProfilePopupView::PickPicture() {
  if (Gallery::IsBusy()) return;
  Gallery::Choose([game = SceneLoader::Instance()](const std::string& file) {
    if (!game || file.empty()) return;
    choosing.Next();
    game->StartRoutine(TakePicture(file));
  });
}

// Nothing if the file is no picture or cannot be read, for example a photo that is only in the cloud.
static SharedTask<std::optional<Photo>> ReadPhoto(std::string file) {
  co_await OnWorker();
  try {
    const std::optional<Photo> photo = Photo::Read(Files::Read(file));
    if (photo) co_return photo->Square(PlayerProfileData::PictureSize);
  } catch (const std::exception& error) {
    LogWarning("The picture that the player chose cannot be read: {0}", error.what());
  }
  co_return std::nullopt;
}

// Shows a message in the account section of the open profile. A picture that works removes the message.
static void TellWhetherRefused(bool isRefused) {
  constexpr const char* refused = "PROFILE_PICTURE_REFUSED";
  const Ref<PlayerProfileAccountSection> line = First<PlayerProfileAccountSection>();
  if (!line) return;
  if (isRefused) {
    line->SetStatus(refused);
  } else if (line->status->Text() == LocalizationManager::GetString(refused)) {
    line->Refresh();
  }
}

Routine PlayerProfilePopupView::TakePicture(std::string file) {
  const Turn::Moment mine = choosing.Now();
  const std::optional<Photo> photo = co_await ReadPhoto(file);
  if (!mine) co_return;
  TellWhetherRefused(!photo);
  if (!photo) co_return;
  PlayerProfileData::SetPicture(*photo);
  sdk::MorvikTevla::TrackCustomEventWithContext("profile_avatar_changed");
}

}  // namespace game
