#pragma once
#include <string>
#include <vector>

#include "game/island/fights/Safe.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {

// "PanelSteal": the player opens a rival's safes. A full bar is the jackpot. A bomb ends the steal, unless the player
// watches a video: then the jackpot takes its place.
class PanelStealController : public GSUIPanelController {
 public:
  using RewardType = Safe::RewardType;

  // ---- set in the scene; all but `safes` and `slider` may be null ----
  std::vector<Ref<Safe>> safes;
  Ref<Slider> slider;
  Ref<Label> textBar, textJackpot;  // the collected amount, and the amount of a full bar
  Ref<GameObject> backdrop;         // blurs the island
  Ref<GameObject> jackpot;          // effect behind the treasure
  Ref<Picture> prize;               // shows the bomb or the treasure in the middle of the screen
  float bombShowLimit = 0.3f;       // least fill of the bar before a bomb can appear
  float secondsToOpen = 0;          // delay before a safe shows its content
  bool fillsWithCoins = false;      // true: the bar grows when the flying coins arrive

  void Init(const std::vector<std::string>&) override;
  void SetData(const std::vector<std::string>& arguments) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnTrySafeOpen(int index);
  RewardType GetRewardIndex() const;
  bool MayExplode() const;
  void OnReward(int index, RewardType content);
  bool IsJackpot(int cash) const;
  void OpenCash(int index, RewardType content, int cash);
  void OpenJackpot(int index);
  void ShowJackpot(int index, int missing);
  void OpenBomb(int index);
  void Explode();
  void ShowPrize(const std::string& sprite, int index, float seconds);
  void BurstPrize();
  void ThrowPrize();
  void FlyCoins(int index, int cash);
  void OnRewardEnd(const std::string& result);
  Safe& SafeAt(int index) const { return *safes.at(static_cast<std::size_t>(index)); }
  int OpenSafes() const;
  void Owe() const;  // stores the reward in case the program ends

  int maxRewardCash_ = 0, actualCollectCash_ = 0;  // amount of a full bar, and the collected part
  int landedCash_ = 0, currentCollectCash_ = 0;    // the part that has arrived at the bar, and the displayed part
  bool isDone_ = true;
  bool isStartRv_ = false, isRvWatched_ = false;
  int collectedBeforeRv_ = 0;
  int tempSafeImageIndex_ = 0;  // the last opened safe
};

}  // namespace game
