#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/config/LevelType.h"
#include "game/levels/ColorTheme.h"

namespace game {

// Gives boss, bonus and mission levels, and levels with a theme, their own colours.
class ThemeManager : public Component {
 public:
  static Ref<ThemeManager> Instance() { return instance_; }

  // ---- set in the scene; any may be null ----
  const ColorThemeConfig* colorThemeConfig = nullptr;
  Ref<GameObject> bossRibbon, asmrRibbon;  // shown in place of the progress bar
  Ref<GameObject> progressBar;
  Ref<Renderer> pillarRenderer, bg;
  Ref<Material> bgPlaneMat, mcMat, platformMat, dangerMat;
  Ref<Material> trailMat, trail1Mat, trail2Mat;
  Ref<Material> sharedPlatformMaterial;  // material of rings that are coloured by a gradient
  Color green;

  const ColorTheme* colorTheme = nullptr;  // the current one, or null
  bool used = false;

  void SetColorTheme(const ColorTheme* theme);
  void SelectColorTheme(int index, const std::vector<const ColorTheme*>& themes, LevelType type, bool additionalItems);
  void ApplyColorsNow();
  // GetSplashColor returns the theme's colour of the ball, GetPlatformColor that of the rings. Without a theme, they
  // return the colours of the materials.
  Color GetSplashColor() const;
  Color GetPlatformColor() const;
  Color GetGreenColor() const { return green; }
  const ColorThemeConfig* GetColorThemeConfig() const { return colorThemeConfig; }
  void PrepareForNewLevel();
  void SuspendForLevelTransition();
  void RebindPlayerSkin();

 protected:
  void OnCreated() override;

 private:
  Routine ApplyColorsSoon();
  void ApplyColors() const;
  void TintRings() const;
  void SetLevelItems(LevelType type);

  inline static Ref<ThemeManager> instance_;
  Ref<Material> initialBackground_, initialPillar_;
};

}  // namespace game
