#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// When an action runs. The home screen opens when the actions of all stages have ended.
enum class PreloadActionStage {
  Blocking = 0,               // one after another
  HiddenPreloadParallel = 1,  // all at once, after the blocking actions
  ParallelWithBlocking = 2,   // all at once, while the blocking actions run
};

// One task before the first screen.
class PreloadAction {
 public:
  virtual ~PreloadAction() = default;
  virtual PreloadActionStage Stage() const { return PreloadActionStage::Blocking; }
  virtual Routine Execute() = 0;
};

class WaitForRemoteConfigsInitialization : public PreloadAction {
 public:
  Routine Execute() override;
};

// Shows an effect for some frames in front of the camera, so that its first real use does not stutter.
class WarmCelebrationEffect : public PreloadAction {
 public:
  Template effect;
  float cameraDistance = 20;
  int frames = 3;
  PreloadActionStage Stage() const override { return PreloadActionStage::ParallelWithBlocking; }
  Routine Execute() override;
};

class LoadSkinDatabase : public PreloadAction {
 public:
  PreloadActionStage Stage() const override { return PreloadActionStage::ParallelWithBlocking; }
  Routine Execute() override;
};

// Loads the player's progress in the second mode, and the tables of this mode that the configuration names.
class LoadSecondMode : public PreloadAction {
 public:
  PreloadActionStage Stage() const override { return PreloadActionStage::HiddenPreloadParallel; }
  Routine Execute() override;
};

// Draws the letters of the game's numbers and titles before they are needed.
class WarmTmpFonts : public PreloadAction {
 public:
  std::vector<std::string> fonts;
  std::string characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ!+0123456789x";
  int charactersPerFrame = 13;
  PreloadActionStage Stage() const override { return PreloadActionStage::ParallelWithBlocking; }
  Routine Execute() override;
};

// Lets the phone ask the player for permission to show notifications. The start does not wait for the answer, which may
// never come.
class InitializeMobileNotifications : public PreloadAction {
 public:
  PreloadActionStage Stage() const override { return PreloadActionStage::HiddenPreloadParallel; }
  Routine Execute() override;
};

struct PreloadActionsConfig {
  std::vector<std::unique_ptr<PreloadAction>> actions;  // the actions of one stage start in this order
};

}  // namespace game
