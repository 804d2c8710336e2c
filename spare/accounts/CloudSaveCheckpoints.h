#pragma once
#include "game/common/Game.h"
#include "spare/server/CloudSaveFacade.h"

namespace game {

// Saves the changes of a cloud save at the interval in its options. With `FlushOnPause`, also saves when the game goes
// to the background or loses the focus. CloudSaveBehaviour adds this component to its own object.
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
