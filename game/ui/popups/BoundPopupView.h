#pragma once
#include "game/kits/View.h"
#include "game/ui/popups/PopupView.h"
#include "game/ui/popups/ScenePopupBindings.h"

namespace game {
class PopupWorldStage;

// The view of a popup that a scene's managers fill. It opens at once, while a PopupTransition below it still plays;
// what else moves is up to its panels.
class BoundPopupView : public PopupView, public ViewOwner {
 public:
  Ref<GameObject> visibilityRoot;                 // when somebody deactivates it, the popup closes
  std::vector<Ref<PopupWorldStage>> worldStages;  // what the popup shows in the world

  Ref<ScenePopupBindings> SourceScene() const { return data_ ? data_->scene : nullptr; }
  bool OpensImmediately() const override;

  void OnPrepare(const std::any& given) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnPresentationChanged(const PopupPresentationState& state) override;
  void OnRelease(PopupCompletion completion) override;
  Ref<Button> backButton;  // is pressed by the back key; without one the scene waits for an answer of its panel
  void OnBackKey() override;

 private:
  void OnLateFrame() override;
  void OnDestroyed() override { ReleaseStages(); }
  void ReleaseStages();

  std::shared_ptr<ScenePopupBindings::ScenePopupData> data_;
};

}  // namespace game
