#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {

// Saves a fight that went wrong, for a video. It waits for ten seconds; whatever happens, it answers once.
class VideoOffer : public GSUIPanelController {
 public:
  // ---- placed by the author; any may be missing ----
  Ref<Button> button, refuseButton;
  Ref<Label> countdownText;
  Ref<Picture> countdown;
  float countdownTimer = 10;

  virtual bool IsCanOpen() const = 0;
  void Init(const std::vector<std::string>&) override;
  void OnWatchRVClick();
  void OnRefuseClick();
  void OnBackKey() override;

 private:
  virtual const char* Placement() const = 0;
  virtual void SetSeen() const = 0;  // the next offer waits
  virtual void Answer(bool isWatched) const = 0;
  void OnCreated() override;
  void CountDown();
  void Finish(bool isWatched);

  bool isOpen_ = false, isWatching_ = false;
};

// "PanelAttackRV": breaks the shield that blocks the ball.
class PanelAttackRVController : public VideoOffer {
 public:
  bool IsCanOpen() const override;

 private:
  const char* Placement() const override { return "ContinueBlockAttack"; }
  void SetSeen() const override;
  void Answer(bool isWatched) const override;
};

// "PanelStealRV": turns the bomb in a safe into the jackpot.
class PanelStealRVController : public VideoOffer {
 public:
  bool IsCanOpen() const override;

 private:
  const char* Placement() const override { return "ContinueBombSteal"; }
  void SetSeen() const override;
  void Answer(bool isWatched) const override;
};

}  // namespace game
