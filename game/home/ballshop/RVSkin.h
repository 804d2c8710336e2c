#pragma once
#include "game/home/ballshop/Skin.h"

namespace game {
class RVSkinData;

// Shows how many videos were watched for a ball, such as "2/5".
class RVPanel : public Component {
 public:
  Ref<Label> rVShownTxt;
  void SetRVValues(int seen, int needed);
  void ActivateRVPanel(bool shown);
};

// A ball in the shop that costs several videos.
class RVSkin : public Skin {
 public:
  Ref<RVPanel> rVPanel;

  void Init(SkinData& skin) override;
  void IncreaseRVValue() override;
  void SetScriptableValues() override;
  void KeepPrize() override;
  void CheckRVValues();
  void SetRVValues(RVSkinData& skin);
  static void TrackVideo(const RVSkinData& skin);  // reports a video after which the ball is still locked

 private:
  void ShowRest();
  RVSkinData* rVSkinData_ = nullptr;
};

}  // namespace game
