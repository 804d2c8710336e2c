#pragma once
#include "engine/ui/Slider.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {
class BuildNotifier;

// "PanelStart", over the tower: energy for a video, the way to the island, and the switches of automatic play. The
// first one costs tokens, the second one is free; the configuration says which there is.
class PanelStartController : public GSUIPanelController {
 public:
  Ref<GameObject> _btnRVHammer;
  Ref<Group> _btnBuild;
  Ref<BuildNotifier> _buildNotifier;
  Ref<Toggle> _btnAutoPlay, _btnAutoPlay2;
  Ref<GameObject> _btnAutoPlayContainer;               // of the second one
  Ref<Label> _textAutoPlay;                            // tokens
  Ref<Label> _textAutoPlayLabel, _textAutoPlayLabel2;  // "ON" or "OFF", on each switch

  void SetData(const std::vector<std::string>& arguments) override;
  void OnRVHammer();
  void OnBuildButton();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnEnergyChange(int amount);
  void OnTokenChange(int amount);
  void OnAutoPlayChange(bool isOn);
  void ShowState();
  void OnIndicatorChanged(int count);
  void OnAutoPlayToggle();
  void OnRVHammerResult(bool isWatched);
  void SetInGame(bool isInGame);
  void Move(int slot, float seconds);
  void SwitchOff(const Ref<Toggle>& toggle);  // as if the player did it
  Ref<Toggle> ActiveToggle() const;
  bool IsInGame = false;
};

}  // namespace game
