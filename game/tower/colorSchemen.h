#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"
#include "game/tower/ColorSchemeAsset.h"

namespace game {
enum class FeverTypes;

// Colours ball, rings, trunk and sky by the level's scheme, on shared materials. In fever the ball glows.
class colorSchemen : public BaseSceneManager<colorSchemen> {
 public:
  // ---- placed by the author; materials that are not there are passed over ----
  const ColorSchemePool* colorSchemePool = nullptr;
  Ref<Material> mcRef, mcRefTransp;     // the ball
  Ref<Material> mcRefSuper, mcRefGold;  // the ball's look in fever
  Ref<Material> mcRefColored;           // colours for splats
  Ref<Particles> glow;                  // around the ball in fever
  Ref<Material> mcRefGlowGold;
  Ref<Material> platformRef, badassRef, backgroundRef;
  std::vector<Ref<Material>> baseCylinderRefs;
  Ref<Material> trailRef, trailGlobal, trailFog, splashMat;
  Ref<Renderer> spot;              // a splat
  std::vector<int> spotMaterials;  // its shapes
  Ref<Light> dLight;
  // Shader and look of the sky: the second one for collections from this index on.
  Ref<Material> legacyBackgroundTemplate, currentBackgroundTemplate;
  int currentBackgroundFromIndex = 6;
  float startSeconds = 0.5f;  // duration of the first change of colours

  bool isGlowing = false;

  static const ColorSchemeCollectionAsset& ChosenOf(const ColorSchemePool& pool);     // chosen by the configuration
  const ColorSchemeCollectionAsset& colorSchemes() const;                             // the chosen one
  int EffectiveColorSchemeIndex() const;                                              // of that collection
  const ColorSchemeAsset& currentColorScheme() const;                                 // the one of the level
  const ColorSchemeAsset* GetCurrentColorScheme() const { return usedColorScheme_; }  // the last one applied, or null

  void ApplyColorScheme(const ColorSchemeAsset& colorScheme, bool overrideLastUsedColorScheme, float timeDuration);
  void ApplyCurrentColorScheme() { ApplyColorScheme(currentColorScheme(), true, 0.5f); }
  void ApplyRandomColorScheme();
  void ShowSkyOf(int level);  // at once, without the rest of the scheme: for the home screen
  void CompleteSchemeTweens();
  void ResetForNewLevel();

  Ref<Material> FeverLook(FeverTypes feverType) const;  // the ball's look in it
  void GlowOn(FeverTypes feverType);
  void GlowOff();
  Color GetSplashColor() const;
  Color GetBaseColor() const { return currentColorScheme().tower.Main; }
  ColorSchemeAsset::ColorPreset BallColors() const;  // the ball's colours in this level, even while fever hides them

  void SwitchSpot();       // to the shape for the skin of the rings
  void SwitchSpotColor();  // to a random one

  // True if the ball shows fever by its own colours; some skins have effects for it.
  static bool UsesOriginalBallColors();
  static bool IsHighEndDevice();
  static void EnableShadowsUnsafe(bool areThrown);

  // For debug controls: each switches to the next one, and returns its index.
  int ChangeSpot();
  int SwitchSkinColor();
  int ChangeSpotColor();
  int ChangeSplashColor(const std::vector<Ref<Renderer>>& renderers);
  int SwitchBackground();
  int SwitchTowerColors();
  void SetSpot(int index);
  void SetSkinColor(int index);
  void SetSpotColor(int index);
  // Uses the ball's colour, whatever the index.
  void SetSplashColor(const std::vector<Ref<Renderer>>& renderers, int index);
  void SetBackgroundColor(int index);
  void SetTowerColors(int index);

 protected:
  void OnStart() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  std::vector<Ref<Material>> Trails() const { return {trailRef, trailGlobal, trailFog}; }
  std::vector<Ref<Material>> SchemeMaterials() const;
  void ColourSpot(Color color, float seconds);
  void WhitenSplash();
  void SetFeverColors(Ref<Material> material, const ColorSchemeAsset::ColorPreset& colors);
  void SetTrailColors(Color first, Color second, Color third);
  void SetUpBackground();
  void ApplyGraphicsSettings();
  Routine TurnLight();
  Routine AdaptShadows();
  void OrientLight();

  Ref<Material> mcRefGlow_, mcRefGlowCopy_;  // material of the glow, and a copy of its original state
  const ColorSchemeAsset* lastAppliedColorScheme_ = nullptr;
  const ColorSchemeAsset* usedColorScheme_ = nullptr;
  bool skyFollowsBall_ = false;
  int spotIndex_ = 0, skinIndex_ = 0, spotColorIndex_ = 0, splashColorIndex_ = 0, bgColorIndex_ = 0,
      towerSchemeIndex_ = 0;
};

}  // namespace game
