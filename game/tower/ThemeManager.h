#pragma once
#include <vector>

#include "game/Game.h"
#include "game/config/LevelType.h"
#include "game/levels/ColorTheme.h"

namespace game {

// Gives a level colours of its own: boss, bonus and mission levels, and those that bring a theme.
class ThemeManager : public Component {
 public:
  inline static Ref<ThemeManager> Instance;

  // ---- placed by the author; what is not there is passed over ----
  const ColorThemeConfig* colorThemeConfig = nullptr;
  Ref<GameObject> bossRibbon, asmrRibbon;  // in place of the progress bar
  Ref<GameObject> progressBar;
  Ref<Renderer> pillarRenderer, bg;
  Ref<Material> bgPlaneMat, mcMat, platformMat, dangerMat;
  Ref<Material> trailMat, trail1Mat, trail2Mat;
  Ref<Material> sharedPlatformMaterial;  // of the rings that take a colour of a gradient
  Color green;

  const ColorTheme* colorTheme = nullptr;  // in use, or null
  bool used = false;

  void SetColorTheme(const ColorTheme* theme);
  void SelectColorTheme(int index, const std::vector<const ColorTheme*>& themes, LevelType type, bool additionalItems);
  void ApplyColorsNow();
  Color GetSplashColor() const;  // of the theme; without one, what the ball has, and below, what the rings have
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

  Ref<Material> initialBackground_, initialPillar_;
};

}  // namespace game
