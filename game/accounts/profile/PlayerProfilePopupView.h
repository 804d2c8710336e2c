#pragma once
#include "game/ui/popups/PopupView.h"

namespace engine {
class TextField;
}

namespace game {

// A line of the profile. What it is called is written by the author.
struct PlayerProfileStatView {
  Ref<Picture> icon;  // it and the name may be missing
  Ref<Label> nameLabel, valueLabel;

  void SetText(const std::string& text) const;
  void SetValue(int value) const;
  void SetIcon(const std::string& sprite) const;
};

// The player's profile: his name and picture, which he changes here, and how far he has come.
class PlayerProfilePopupView : public PopupView {
 public:
  Ref<Button> pictureButton, removePictureButton, nameEditButton, closeButton, backgroundButton;
  Ref<TextField> nameField;
  PlayerProfileStatView league, highestScore, totalScore, firstTryWins, skinsUnlocked;

  void Refresh();

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnRelease(PopupCompletion) override;
  void OnCoverageChanged(bool covered) override;
  void EditName(const std::string& name);
  void PickPicture();
  static Routine TakePicture(std::string file);

  bool wasWriting_ = false;  // when the finger came down
};

}  // namespace game
