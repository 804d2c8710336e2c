#pragma once
#include <string>
#include <vector>

#include "game/master/base/Safe.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {
class PanelStealRVController;

// "PanelSteal": the player opens a rival's safes until the bar is full, which is the jackpot, or a bomb ends it.
class PanelStealController : public GSUIPanelController {
 public:
  // ---- placed by the author ----
  std::vector<Ref<Safe>> _safes;
  Ref<Slider> _slider;
  Ref<Label> _textBar, _textJackpot;  // what the player has; what the full bar holds
  Ref<GameObject> _backdrop;          // blurs the island
  Ref<GameObject> _jackpot;           // what shines behind the treasure
  Ref<Picture> _prize;                // in the middle of the screen: the bomb, or the treasure
  Ref<PanelStealRVController> _offer;

  void Init(const std::vector<std::string>&) override;
  void SetData(const std::vector<std::string>& arguments) override;

 private:
  using Content = Safe::Content;
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnTrySafeOpen(int index);
  Content GetReward() const;
  bool MayExplode() const;
  float SecondsToOpen() const;  // the longer the player fears
  void OnReward(int index, Content content);
  bool IsJackpot(int cash) const;
  void OpenCash(int index, Content content, int cash);
  void OpenJackpot(int index);
  void ShowJackpot(int index, int missing);
  void OpenBomb(int index);
  void Explode();
  void ShowPrize(const std::string& sprite, int index);
  void FlyCoins(int index, int cash);
  void OnRewardEnd(const std::string& result);
  int OpenSafes() const;

  int _maxRewardCash = 0, _actualCollectCash = 0;  // the full bar; what the player has of it
  int _landedCash = 0, _currentCollectCash = 0;    // what has flown there; what it shows
  bool IsDone = true;
  bool IsStartRV = false, IsRVWatched = false;
  int collectedBeforeRV = 0;
  int tempSafeImageIndex = 0;  // the safe that was opened last
};

}  // namespace game
