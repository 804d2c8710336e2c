#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/run/tower/ColorSchemeAsset.h"

namespace game {
enum class FeverTypes;

// Applies the colour scheme of the level to the shared materials of ball, rings, trunk and sky. In fever, gives the
// ball the colours of `FeverLook`.
class colorSchemen : public BaseSceneManager<colorSchemen> {
 public:
  // ---- set in the scene; materials may be null ----
  const ColorSchemePool* colorSchemePool = nullptr;
  Ref<Material> mcRef, mcRefTransp;     // the ball
  Ref<Material> mcRefSuper, mcRefGold;  // the ball's look in fever
  Ref<Material> mcRefColored;           // SwitchSpotColor takes a colour from it
  Ref<Particles> glow;                  // around the ball in fever; null in this game
  Ref<Material> mcRefGlowGold;
  Ref<Material> platformRef, badassRef, backgroundRef;
  std::vector<Ref<Material>> baseCylinderRefs;
  Ref<Material> trailRef, trailGlobal, trailFog, splashMat;
  Ref<Renderer> spot;              // a splat; null in this game, where PlayerDecalController colours the splats
  std::vector<int> spotMaterials;  // numbers of the shapes that `spot` can have
  Ref<Light> dLight;
  // Two materials for the shader and the look of the sky. Collections from `currentBackgroundFromIndex` on use the
  // second one.
  Ref<Material> legacyBackgroundTemplate, currentBackgroundTemplate;
  int currentBackgroundFromIndex = 6;
  float startSeconds = 0.5f;  // duration of the first change of colours

  bool isGlowing = false;

  // Returns the collection that the configuration chooses.
  static const ColorSchemeCollectionAsset& ChosenOf(const ColorSchemePool& pool);
  const ColorSchemeCollectionAsset& colorSchemes() const;  // the collection in use
  int EffectiveColorSchemeIndex() const;                   // index of that collection
  const ColorSchemeAsset& currentColorScheme() const;      // the scheme of the current level
  // The last scheme that was applied, or null.
  const ColorSchemeAsset* GetCurrentColorScheme() const { return usedColorScheme_; }

  void ApplyColorScheme(const ColorSchemeAsset& colorScheme, bool overrideLastUsedColorScheme, float timeDuration);
  void ApplyCurrentColorScheme() { ApplyColorScheme(currentColorScheme(), true, 0.5f); }
  void ApplyRandomColorScheme();
  void ShowSkyOf(int level);  // for the home screen: shows only the sky of the level's scheme, at once
  void CompleteSchemeTweens();
  void ResetForNewLevel();

  Ref<Material> FeverLook(FeverTypes feverType) const;  // material with the colours of the ball in fever
  void GlowOn(FeverTypes feverType);
  void GlowOff();
  Color GetSplashColor() const;
  Color GetBaseColor() const { return currentColorScheme().tower.Main; }
  ColorSchemeAsset::ColorPreset BallColors() const;  // colours of the ball in this level, also while fever hides them

  void SwitchSpot();       // gives `spot` the shape of the splats that the player has chosen
  void SwitchSpotColor();  // gives `spot` one of three colours at random

  // True if the colours of the ball show fever. Some skins have effects for it instead.
  static bool UsesOriginalBallColors();
  static bool IsHighEndDevice();
  static void EnableShadowsUnsafe(bool areThrown);

  void SetSpot(int index);
  void SetSkinColor(int index);
  void SetSpotColor(int index);
  // Gives the renderers the colour of the ball; ignores the index.
  void SetSplashColor(const std::vector<Ref<Renderer>>& renderers, int index);
  void SetBackgroundColor(int index);
  void SetTowerColors(int index);

  // ---- for callers outside this game ----
  // For debug controls: each shows the next variant and returns its index.
  int ChangeSpot();
  int SwitchSkinColor();
  int ChangeSpotColor();
  int ChangeSplashColor(const std::vector<Ref<Renderer>>& renderers);
  int SwitchBackground();
  int SwitchTowerColors();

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
