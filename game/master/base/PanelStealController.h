#pragma once
#include <string>
#include <vector>

#include "game/master/base/Safe.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelSteal": the player opens a rival's safes until the bar is full, which is the jackpot, or a bomb ends it.
class PanelStealController : public GSUIPanelController {
 public:
  using RewardType = Safe::RewardType;

  // ---- placed by the author; all but the first two may be missing ----
  std::vector<Ref<Safe>> safes;
  Ref<Slider> slider;
  Ref<Label> textBar, textJackpot;  // what the player has; what the full bar holds
  Ref<GameObject> backdrop;         // blurs the island
  Ref<GameObject> jackpot;          // what shines behind the treasure
  Ref<Picture> prize;               // in the middle of the screen: the bomb, or the treasure
  float bombShowLimit = 0.3f;       // how full the bar has to be before a bomb may come
  float secondsToOpen = 0;          // until one sees what is in a safe, whatever it is
  bool fillsWithCoins = false;      // the bar waits for the coins that fly there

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
  void Owe() const;  // also when the game is closed now

  int maxRewardCash_ = 0, actualCollectCash_ = 0;  // the full bar; what the player has of it
  int landedCash_ = 0, currentCollectCash_ = 0;    // what has flown to the bar; what it shows
  bool isDone_ = true;
  bool isStartRv_ = false, isRvWatched_ = false;
  int collectedBeforeRv_ = 0;
  int tempSafeImageIndex_ = 0;  // the safe that was opened last
};

}  // namespace game
