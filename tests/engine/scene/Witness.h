#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/Loop.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

// Records its callbacks, such as "Ball created". `then` may run code in them.
class Witness : public engine::Component {
 public:
  inline static std::vector<std::string> calls;
  inline static std::function<void(Witness& witness, const std::string& call)> then;

 private:
  void Say(const std::string& callback) {
    const std::string call = Object().Name() + " " + callback;
    calls.push_back(call);
    if (then) then(*this, call);
  }
  void OnCreated() override { Say("created"); }
  void OnEnabled() override { Say("enabled"); }
  void OnStart() override { Say("start"); }
  void OnPhysicsStep() override { Say("step"); }
  void OnFrame() override { Say("frame"); }
  void OnLateFrame() override { Say("late"); }
  void OnDisabled() override { Say("disabled"); }
  void OnDestroyed() override { Say("destroyed"); }
};

// Starts each test with an empty world.
class WorldTest : public testing::Test {
 protected:
  ~WorldTest() override {
    Witness::then = nullptr;
    engine::Loop::Quit();
    Witness::calls.clear();
  }
  static void RunFrames(int count = 1) {
    for (int i = 0; i < count; ++i) engine::Loop::RunFrame(0.01);
  }
  static std::vector<std::string> TakeCalls() { return std::exchange(Witness::calls, {}); }
  static engine::GameObject& AddObject(std::string name) { return engine::Scenes::Active().AddObject(std::move(name)); }
};
