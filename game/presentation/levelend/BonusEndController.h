#pragma once
#include "game/presentation/levelend/BonusEndControllerBase.h"

namespace game {
class BonusEndFinishPlatformVariant;
struct BonusEndProgress;
struct EndPlatformBreakConfig;

// Builds the stack from its platforms: the first one, on which the level ends, then "2x", "3x" and so on to the golden
// one. How many are shown can grow with what the player has reached.
class BonusEndController : public BonusEndControllerBase {
 public:
  float GapDistance = 20;
  Ref<Material> FinishMaterial;                      // of the first platform while it fades
  std::vector<Ref<Material>> Colors;                 // of those between the first and the last
  std::vector<Ref<BonusEndPlatformView>> Platforms;  // from the top down
  Ref<GameObject> InitialOriginalPlatformParent;     // the first platform when it is whole
  Ref<GameObject> InitialBrokenPlatformParent;       // and in pieces with bodies; not below the first platform
  float blastRadius = 2, pieceWeight = 1;  // of the blast that throws these pieces; what lies farther off only turns
  float popInReach = 0;                    // a falling ball that is nearer to a platform brings it at once

  std::vector<Ref<BonusEndPlatformView>> Create(Vec3 position) override;
  void StartSequence() override;
  void FullComplete() override;
  void BreakInitialPlatform(bool isBigImpact) override;

  Ref<BonusEndPlatformView> FinishPlatform() const { return Platforms.empty() ? nullptr : Platforms.back(); }
  int MaxProgressCount() const;         // how many multipliers there may be before the golden one
  void SetMaxProgressCount(int count);  // stored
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
