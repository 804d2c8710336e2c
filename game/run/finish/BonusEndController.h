#pragma once
#include "game/run/finish/BonusEndControllerBase.h"

namespace game {
class BonusEndFinishPlatformVariant;
struct BonusEndProgress;
struct EndPlatformBreakConfig;

// Builds the finish and the multiplier platforms below it. The first platform is the finish of the level. Below it are
// "2x", "3x" and so on, down to the golden one. Each time that the ball reaches the golden one, later levels may get
// more platforms.
class BonusEndController : public BonusEndControllerBase {
 public:
  float GapDistance = 20;
  Ref<Material> FinishMaterial;                      // material of the first platform while it fades
  std::vector<Ref<Material>> Colors;                 // materials of the platforms between the first and the last
  std::vector<Ref<BonusEndPlatformView>> Platforms;  // from the top down
  Ref<GameObject> InitialOriginalPlatformParent;     // contains the unbroken first platform
  Ref<GameObject> InitialBrokenPlatformParent;  // contains its pieces with bodies; not a child of the first platform
  // Radius of the blast that throws these pieces, and the weight of each piece.
  float blastRadius = 2, pieceWeight = 1;
  float popInReach = 0;  // platforms appear one by one, but without a wait if the falling ball is closer than this

  std::vector<Ref<BonusEndPlatformView>> Create(Vec3 position) override;
  void StartSequence() override;
  void FullComplete() override;
  void BreakInitialPlatform(bool isBigImpact) override;

  // Returns the golden platform, which is the last one.
  Ref<BonusEndPlatformView> FinishPlatform() const { return Platforms.empty() ? nullptr : Platforms.back(); }
  int MaxProgressCount() const;         // the most platforms to show between the first and the golden one
  void SetMaxProgressCount(int count);  // stores the number
  static const BonusEndProgress& Config();
  static const game::EndPlatformBreakConfig& EndPlatformBreakConfig();

 protected:
  void OnCreated() override;

 private:
  bool IsShown(int index) const;
  void ClearInitialPlatform(BonusEndPlatformView& first);
  void HideInitialPlatform(GameObject& platform);
  Routine PopIn();
  void PopIn(GameObject& platform);
  bool IsBallNear(const BonusEndPlatformView& platform) const;
  void Throw(Body& piece, bool isBigImpact) const;
  void ThrowPieces(bool isBigImpact);

  std::vector<Ref<Body>> initialBrokenPlatformList_;
  Ref<BonusEndFinishPlatformVariant> initialPlatformVariant_;
  bool useGeneratedInitialPlatform_ = false;
  bool initialPlatformBreaking_ = false;
};

}  // namespace game
