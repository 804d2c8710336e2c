#pragma once
#include "engine/ui/Slider.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {
class BuildNotifier;
class ScreenNotifier;

// "PanelStart", over the tower: energy for a video, the way to the island, and the switches of automatic play. The
// first one costs tokens, the second one is free; the configuration says which there is.
class PanelStartController : public GSUIPanelController {
 public:
  Ref<GameObject> btnRvHammer;
  Ref<Group> btnBuild;
  Ref<BuildNotifier> buildNotifier;
  Ref<Toggle> btnAutoPlay, btnAutoPlay2;
  Ref<GameObject> btnAutoPlayContainer;              // of the second one
  Ref<Label> textAutoPlay;                           // tokens
  Ref<ScreenNotifier> notifier;                      // says what tokens are for; may be missing
  Ref<GameObject> tokenBadge;                        // is hidden while there are none; may be missing
  Ref<Label> textAutoPlayLabel, textAutoPlayLabel2;  // "ON" or "OFF", on each switch; may be missing

  void SetData(const std::vector<std::string>& arguments) override;
  bool IsInGame = false;  // in a round

  void OnRVHammer();
  void OnRVHammerResult(bool isWatched);
  void OnBuildButton();
  void OnAutoPlayToggle();
  void OnEnergyChange(int amount);
  void OnTokenChange(int amount);
  void OnAutoPlayChange(bool isOn);
  void OnIndicatorChanged(int count);  // of what can be built

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void ShowState();
  void SetInGame(bool isInGame);
  void Move(int slot, float seconds);
  void SwitchOff(const Ref<Toggle>& toggle);  // as if the player did it
  Ref<Toggle> ActiveToggle() const;
};

}  // namespace game
