#pragma once
#include "game/parts/popups/PopupView.h"

namespace engine {
class Group;
class TextField;
}  // namespace engine

namespace game {

// A line of the profile. SetText and SetValue change `valueLabel`; the text of `nameLabel` comes from the scene.
struct PlayerProfileStatView {
  Ref<Picture> icon;  // icon and nameLabel may be null
  Ref<Label> nameLabel, valueLabel;

  void SetText(const std::string& text) const;
  void SetValue(int value) const;
  void SetIcon(const std::string& sprite) const;
};

// The player's profile: name and picture, which the player can change here, and the player's progress.
class PlayerProfilePopupView : public PopupView {
 public:
  Ref<Button> pictureButton, removePictureButton, nameEditButton, closeButton, backgroundButton;
  Ref<TextField> nameField;
  Ref<Group> head;  // contains name, picture, and the buttons that change them
  PlayerProfileStatView league, highestScore, totalScore, firstTryWins, skinsUnlocked;

  void Refresh();

 private:
  void OnInitialize() override;
  void OnPrepare(const std::any&) override;
  void OnRelease(PopupCompletion) override;
  void OnCoverageChanged(bool covered) override;
  void OnFrame() override;
  void EditName(const std::string& name);
  void PickPicture();
  static Routine TakePicture(std::string file);

  bool wasWriting_ = false;  // the player was editing the name when the finger came down
};

}  // namespace game
