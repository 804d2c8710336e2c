#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {

// Offers the player a video that saves a failed fight. The offer ends after ten seconds. It always calls Answer once.
class VideoOffer : public GSUIPanelController {
 public:
  // ---- set in the scene; each may be null ----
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
  virtual void SetSeen() const = 0;  // called after a watched video; no such offer for the next 12 hours
  virtual void Answer(bool isWatched) const = 0;
  void OnCreated() override;
  void CountDown();
  void Finish(bool isWatched);

  bool isOpen_ = false, isWatching_ = false;
};

// "PanelAttackRV": a video breaks the shield that blocks the ball.
class PanelAttackRVController : public VideoOffer {
 public:
  bool IsCanOpen() const override;

 private:
  const char* Placement() const override { return "ContinueBlockAttack"; }
  void SetSeen() const override;
  void Answer(bool isWatched) const override;
};

// "PanelStealRV": a video turns a bomb into the jackpot.
class PanelStealRVController : public VideoOffer {
 public:
  bool IsCanOpen() const override;

 private:
  const char* Placement() const override { return "ContinueBombSteal"; }
  void SetSeen() const override;
  void Answer(bool isWatched) const override;
};

}  // namespace game
