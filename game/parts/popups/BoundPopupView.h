#pragma once
#include "game/common/helpers/View.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/popups/ScenePopupBindings.h"

namespace game {
class PopupWorldStage;

// The view of a popup that is filled by a scene's managers. A PopupTransition in the popup animates the opening, except
// after PopupManager::PresentImmediately. The panels in the popup may animate themselves.
class BoundPopupView : public PopupView, public ViewOwner {
 public:
  Ref<GameObject> visibilityRoot;  // the popup closes when this object is deactivated; may be null
  // The models and canvases of the popup that are in the world while the popup is open.
  std::vector<Ref<PopupWorldStage>> worldStages;

  Ref<ScenePopupBindings> SourceScene() const { return data_ ? data_->scene : nullptr; }
  bool OpensImmediately() const override;

  void OnPrepare(const std::any& given) override;
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override;
  void OnPresentationChanged(const PopupPresentationState& state) override;
  void OnRelease(PopupCompletion completion) override;
  Ref<Button> backButton;  // pressed by the back key, and by a tap beside the popup; null: both do nothing
  void OnBackKey() override;

 private:
  void OnLateFrame() override;
  void OnDestroyed() override { ReleaseStages(); }
  void ReleaseStages();

  std::shared_ptr<ScenePopupBindings::ScenePopupData> data_;
};

}  // namespace game
