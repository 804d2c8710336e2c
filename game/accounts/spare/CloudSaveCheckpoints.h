#pragma once
#include "game/Game.h"
#include "server/storage/cloudsave/CloudSaveFacade.h"

namespace game {

// Makes a cloud save write its changes at intervals, and when the player leaves the game. CloudSaveBehaviour adds it to
// its own object.
class CloudSaveCheckpoints : public Component {
 public:
  void Bind(std::shared_ptr<server::CloudSaveFacade> facade) { facade_ = std::move(facade); }
  bool FlushOnPause() const { return facade_ && facade_->Options.FlushOnPause; }

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnFocus(bool hasFocus) override;

  std::shared_ptr<server::CloudSaveFacade> facade_;
  double elapsed_ = 0, lastFrame_ = 0;
  SharedTask<> checkpoint_;  // the latest one
};

}  // namespace game
